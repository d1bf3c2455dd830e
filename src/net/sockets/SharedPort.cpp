#include "net/sockets/SharedPort.h"

#include <algorithm>
#include <map>
#include <vector>

struct SharedPort::Port {
    Receive receive;
    std::vector<SharedPort*> sources;
};

SharedPort::Receive SharedPort::from(std::shared_ptr<Socket> socket) {
    return [socket = std::move(socket)](char* buffer, int size, UDPOrigin& origin) {
        const int length = hlp_recv(socket.get(), buffer, size, false);
        if (length > 0) origin = GetLastOrigin(socket.get());
        return length;
    };
}

SharedPort::Receive SharedPort::from(std::shared_ptr<ISocket> socket) {
    return [socket = std::move(socket)](char* buffer, int size, UDPOrigin&) {
        return socket->recv(buffer, static_cast<unsigned>(size), false);
    };
}

SharedPort::SharedPort(const std::string& name, const std::function<Receive()>& open) {
    static std::map<std::string, std::weak_ptr<Port>> ports;
    port_ = ports[name].lock();
    if (!port_) {
        Receive receive = open();
        if (!receive) return;
        port_ = std::make_shared<Port>(std::move(receive));
        ports[name] = port_;
    }
    port_->sources.push_back(this);
}

SharedPort::~SharedPort() {
    if (port_) std::erase(port_->sources, this);
}

int SharedPort::recv(char* buffer, unsigned size) {
    if (!port_) return 0;
    if (!waiting_.empty()) {
        const Datagram datagram = std::move(waiting_.front());
        waiting_.pop_front();
        lastOrigin_ = datagram.origin;
        return static_cast<int>(datagram.bytes.copy(buffer, size));
    }
    const int length = port_->receive(buffer, static_cast<int>(size), lastOrigin_);
    if (length <= 0 || port_->sources.size() == 1) return length;
    const Datagram datagram{{buffer, static_cast<std::size_t>(length)}, lastOrigin_};
    for (SharedPort* const source : port_->sources)
        if (source != this) source->keep(datagram);
    return length;
}

void SharedPort::keep(const Datagram& datagram) {
    constexpr std::size_t mostWaiting = 1000;  // for a source that waits for the pilot in a dialog
    if (waiting_.size() == mostWaiting) waiting_.pop_front();
    waiting_.push_back(datagram);
}
