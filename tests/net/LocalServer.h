/*
 * Runs a small web server inside the test process, with or without TLS. The constructor binds and
 * listens before it starts the thread, so clients can connect as soon as the object exists. The
 * thread takes one client at a time, reads a request, records it, asks the answer function and
 * sends the result. That function runs on the server's thread, so whatever it shares with the test
 * needs its own protection.
 */
#pragma once

#include <fcntl.h>
#include <gtest/gtest.h>
#include <openssl/ssl.h>

#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "net/sockets/IPv4TCPSocket.h"
#include "support/ports.h"
#include "support/waitUntil.h"

class StopWatch {
public:
    double getSecs() const {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start_).count();
    }

private:
    const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
};

/// A web server: takes one request after the other on a thread of its own.
class LocalServer {
public:
    /// Gives the whole answer to a whole request. An empty one leaves the client waiting.
    using Answer = std::function<std::string(const std::string& request)>;

    // Without a certificate the server speaks plain HTTP. The context is only borrowed and must
    // outlive the server. Port 0 lets the system pick a free port, which port() then looks up.
    explicit LocalServer(Answer answer, SSL_CTX* certificate = nullptr)
        : answer_(std::move(answer)), certificate_(certificate) {
        EXPECT_TRUE(listener_.bind(0, false) && listener_.listen(10));
        thread_ = std::jthread([this](const std::stop_token& end) {
            // A stop request is noticed only between two clients or after accept returns without
            // one.
            while (!end.stop_requested())
                if (const auto client = listener_.accept(20, nullptr)) serve(*client);
        });
    }

    int port() const { return getPort(listener_); }
    std::string url(const std::string& host = "http://127.0.0.1") const {
        return host + ":" + std::to_string(port()) + "/";
    }

    // Hands out a copy, as the thread may add a request at any time.
    std::vector<std::string> requests() {
        const std::lock_guard lock(mutex_);
        return requests_;
    }

    // Extra header lines must end with their own line break, such as "ETag: 1\r\n", because the
    // blank line follows at once.
    static std::string page(const std::string& body, const std::string& status = "200 OK",
                            const std::string& header = "") {
        return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) +
               "\r\nConnection: close\r\n" + header + "\r\n" + body;
    }

private:
    void serve(IPv4TCPSocket& client) {
        std::unique_ptr<SSL, decltype(&SSL_free)> tls(nullptr, SSL_free);
        if (certificate_) {
            fcntl(client.getHandle(), F_SETFL, 0);  // TLS calls then wait by themselves
            tls.reset(SSL_new(certificate_));
            SSL_set_fd(tls.get(), client.getHandle());
            // A failed handshake leaves no trace in requests().
            if (SSL_accept(tls.get()) != 1) return;
        }
        const auto read = [&](char* buffer, int size) {
            return tls ? SSL_read(tls.get(), buffer, size) : client.recv(buffer, unsigned(size), true);
        };

        std::string request;
        char buffer[4096];
        while (!isComplete(request)) {
            const int received = read(buffer, sizeof buffer);
            if (received <= 0) return;
            request.append(buffer, std::size_t(received));
        }
        {
            // Recorded before the answer is made, so a client that has its answer finds its
            // request in the list. The lock ends before answer_ runs, which may therefore call
            // requests() itself.
            const std::lock_guard lock(mutex_);
            requests_.push_back(request);
        }
        const std::string answer = answer_(request);
        // While this waits, no other client is served and the thread can't end.
        if (answer.empty()) read(buffer, sizeof buffer);  // until the client leaves
        if (tls)
            SSL_write(tls.get(), answer.data(), int(answer.size()));
        else
            client.send(answer.data(), unsigned(answer.size()));
    }

    // A request is complete when the blank line and the announced body have arrived. With
    // "Content-Length: 5" and the blank line at position 40, 40 + 4 + 5 = 49 bytes are needed. The
    // header name takes 16 characters including the space. A match behind the blank line belongs
    // to the body and is ignored, as is npos.
    static bool isComplete(const std::string& request) {
        const std::size_t end = request.find("\r\n\r\n");
        const std::size_t length = request.find("Content-Length: ");
        if (end == std::string::npos) return false;
        return request.size() >= end + 4 + (length < end ? std::stoul(request.substr(length + 16)) : 0);
    }

    const Answer answer_;
    SSL_CTX* const certificate_;
    IPv4TCPSocket listener_;
    std::mutex mutex_;
    std::vector<std::string> requests_;
    // Must stay the last member: it is destroyed first, which stops and joins the thread while the
    // members it uses still exist.
    std::jthread thread_;
};
