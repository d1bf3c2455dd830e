#pragma once

/// Is notified of a SimpleTCPClient's connections on the client's own thread.
class ISimpleTCPCallback {
public:
    virtual ~ISimpleTCPCallback() = default;
    virtual void OnConnect() {}
    virtual void OnDisconnect() {}
};
