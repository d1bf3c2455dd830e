#pragma once

class ISensorData;

/// The navigation receivers of a radio box.
class IRadioManager {
public:
    virtual ~IRadioManager() = default;

    /// Once a frame.
    virtual void Update() = 0;

    virtual int getRadioCount() const = 0;

    /// What a radio has received, to be read until the next Update(). Null when it has no such record.
    virtual ISensorData* getReceiverData(int radio, int index) = 0;
};
