#pragma once

#include <map>
#include <string>
#include <vector>

class AMetarTafBase;

/// Fetches weather reports on request, in the background. Main thread only.
class IFISDataSource {
public:
    /// Chart element ids by identifier.
    using Stations = std::map<std::string, int>;
    enum class Progress { None, Failed, Complete };

    virtual ~IFISDataSource() = default;

    /// False when the request could not be started.
    [[nodiscard]] virtual bool requestFISData(const Stations& stations) = 0;
    /// Once a frame. Never waits, and tells of a request's end only once.
    [[nodiscard]] virtual Progress update() = 0;

    virtual const char* getLastErrorMessage() const = 0;
    /// The reports so far, which stay the source's until clear().
    virtual std::vector<const AMetarTafBase*> getLastMetarTafs() const = 0;
    /// Forgets reports and stations. A running request goes on.
    virtual void clear() = 0;
};
