#pragma once

#include "devices/flybox/IAutopilotHost.h"
#include "net/LocalServer.h"

/// The FlyBox at the other end of the link, and the pilot with the route.
class FlyBoxPeer : public IAutopilotHost {
public:
    FlyBoxPeer() { EXPECT_TRUE(listener_.bind(0, false) && listener_.listen(10)); }

    std::vector<IPv4Address> getAddresses() const { return {{"127.0.0.1", getPort(listener_)}}; }

    bool accept(int timeoutMs = 10000) {
        connection_ = listener_.accept(timeoutMs, nullptr);
        return connection_ != nullptr;
    }
    void send(const std::string& bytes) { connection_->send(bytes.data(), unsigned(bytes.size())); }
    /// What has come since the last call.
    std::string receive() {
        char bytes[4096];
        return {bytes, std::size_t(std::max(connection_->recv(bytes, sizeof bytes), 0))};
    }

    ProcedureData updateRoute(ISensor&) override { return route; }
    std::optional<bool> askForAutopilot() override { return answer; }

    ProcedureData route;
    std::optional<bool> answer;

private:
    IPv4TCPSocket listener_;
    std::unique_ptr<IPv4TCPSocket> connection_;
};
