#pragma once

/// Told by what takes long how far it has come.
class IProgressCallback {
public:
    virtual ~IProgressCallback() = default;
    virtual void nextStep() = 0;
};
