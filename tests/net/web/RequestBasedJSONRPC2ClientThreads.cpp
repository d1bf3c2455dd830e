/*
 * Checks the JSON-RPC client together with its real HTTP sender against a local server. A call is
 * queued with a receiver and an id, the request goes out in the background, and the tests call
 * update until the answer has reached the receiver. Requests carry their own number, counted from
 * 1 by each client, which is separate from the caller's id.
 */
#include "net/web/RequestBasedJSONRPC2Client.h"

#include <gmock/gmock.h>

#include "foundation/text/json/json.h"
#include "net/LocalServer.h"
#include "net/NameLookups.h"
#include "net/web/CURLRequestSender.h"
#include "net/web/IRemoteProcedureCaller.h"
#include "net/web/ProcedureCallAdapter.h"

/// Writes down what it is told.
class Caller : public IRemoteProcedureCaller {
public:
    void OnRPCResult(int id, std::unique_ptr<IRPCValue> result) override { note(id, "result", *result); }
    void OnRPCError(int id, std::unique_ptr<IRPCValue> error) override { note(id, "error", *error); }

    std::vector<std::string> answers;

private:
    // Gives texts such as "7 result true", to be compared as a whole.
    void note(int id, const std::string& kind, const IRPCValue& value) {
        answers.push_back(std::to_string(id) + " " + kind + " " + convertRPCValueToJSONString(value, true));
    }
};

class RPCThreads : public testing::Test {
protected:
    RPCThreads() { initURLLibraryGlobally(); }
    ~RPCThreads() override { cleanupURLLibraryGlobally(); }

    /// The answer to a single call.
    std::string call(const std::string& url) {
        CURLRequestSender sender(url, false, 1);
        RequestBasedJSONRPC2Client client(sender, 1, true);
        Caller caller;
        // The first request of a new client has number 1, so the server's id 1 must come back to
        // the caller as 7.
        client.callRemoteProcedure("ask", ArrayValue(), &caller, 7);
        EXPECT_TRUE(waitUntil([&] {
            client.update();
            return !caller.answers.empty();
        })) << url;
        return caller.answers.empty() ? "none" : caller.answers.front();
    }
};

TEST_F(RPCThreads, EveryCallGetsOneAnswer) {
    std::string body;
    LocalServer server([&](const std::string&) {
        // An error status doesn't matter as long as the body can be understood. An empty text
        // makes the server keep silent.
        return body.empty() ? body : LocalServer::page(body, "500 Internal Server Error");
    });
    const std::string notUnderstood =
        R"(7 error {"code":-32000,"message":"The server's answer can't be understood.","unanswered":true})";
    const struct {
        const char* body;
        std::string answer;
    } cases[] = {
        {R"({"jsonrpc":"2.0","id":1,"result":{"a":[1,null]}})", R"(7 result {"a":[1,null]})"},
        {R"( {"id":1,"result":null} )"
         "\r\n",
         "7 result null"},
        {R"({"id":1,"result":true,"error":null})", "7 result true"},
        {R"({"id":1,"error":{"code":5,"message":"No"}})", R"(7 error {"code":5,"message":"No"})"},
        {R"({"id":2,"result":true})", notUnderstood},
        {R"({"id":1,"result":true)", notUnderstood},
        {R"({"id":1})", notUnderstood},
        {R"([1])", notUnderstood},
        {R"(<html><body>{"id":1,"result":true}</body></html>)", notUnderstood},
        {"", R"(7 error {"code":-32000,"message":"The server didn't answer in time.","unanswered":true})"},
    };
    for (const auto& c : cases) {
        // The server reads this variable when a request comes, so it is set before the call.
        body = c.body;
        EXPECT_EQ(call(server.url()), c.answer) << c.body;
    }
    // 10 requests for 10 cases: even the unanswered one isn't repeated.
    EXPECT_EQ(server.requests().size(), std::size(cases)) << "Nothing is sent twice.";
}

TEST_F(RPCThreads, AnswersWithoutAServer) {
    // Bound without listening, it keeps the port from others while connections to it are refused.
    IPv4TCPSocket closed;
    ASSERT_TRUE(closed.bind(0, false));
    EXPECT_THAT(call("http://127.0.0.1:" + std::to_string(getPort(closed))),
                testing::HasSubstr("The server can't be reached."));
    EXPECT_THAT(call("https://server.invalid/rpc"),
                testing::HasSubstr("No server is set (data/server.ini)."));

    NameLookups::count = 0;
    EXPECT_THAT(call("https://unknown.test/rpc"), testing::HasSubstr("The server can't be reached."));
    // A failed lookup has sent nothing, so unlike above a repetition can't ask the server twice.
    EXPECT_EQ(NameLookups::count, 2) << "One retry";
}

TEST_F(RPCThreads, WritesRequestsAsTheServerReadsThem) {
    LocalServer server([](const std::string&) { return LocalServer::page("{}"); });
    CURLRequestSender sender(server.url(), false);
    RequestBasedJSONRPC2Client client(sender, 1, true);
    {
        // The parameters are destroyed before the requests are awaited, so the call must not rely
        // on them later.
        ArrayValue params;
        params.append(createRPCValue("two\nlines \"quoted\""));
        params.append(createRPCValue(2LL));
        client.callRemoteProcedure("sendFeedback", params, nullptr, 10);
    }
    client.callRemoteProcedure("again", ArrayValue(), nullptr, 10);
    // Both requests go out although update isn't called.
    ASSERT_TRUE(waitUntil([&] { return server.requests().size() == 2; }));
    EXPECT_THAT(server.requests()[0], testing::EndsWith(R"({"id":1,"jsonrpc":"2.0","method":"sendFeedback",)"
                                                        R"("params":["two\u000alines \"quoted\"",2]})"));
    EXPECT_THAT(server.requests()[1],
                testing::EndsWith(R"({"id":2,"jsonrpc":"2.0","method":"again","params":[]})"));
}

TEST_F(RPCThreads, ACallbackMayWaitForItsOwnCall) {
    LocalServer server([](const std::string& request) {
        // The 5 is the length of "id": with its quotes and colon, and one digit follows. Echoing
        // it as the result shows which request was answered.
        const std::string id = request.substr(request.find("\"id\":") + 5, 1);
        return LocalServer::page("{\"id\":" + id + ",\"result\":" + id + "}");
    });
    CURLRequestSender sender(server.url(), false);
    RequestBasedJSONRPC2Client client(sender, 1, true);
    Caller inner;
    bool isThrough = false;
    ProcedureCallAdapter outer([&](std::unique_ptr<IRPCValue>) {
        // Waits inside the callback of call 1. The nested update must deliver the answers to 2 and
        // 3 without calling this one again.
        client.callRemoteProcedure("inner", ArrayValue(), &inner, 3);
        isThrough = waitUntil([&] {
            client.update();
            return inner.answers.size() == 2;
        });
    });
    client.callRemoteProcedure("outer", ArrayValue(), &outer, 1);
    client.callRemoteProcedure("other", ArrayValue(), &inner, 2);
    EXPECT_TRUE(waitUntil([&] {
        client.update();
        return isThrough;
    }));
    EXPECT_THAT(inner.answers, testing::ElementsAre("2 result 2", "3 result 3"));
}

TEST_F(RPCThreads, RefusesMoreThanAHundredWaitingCallsAndEndsAtOnce) {
    LocalServer server([](const std::string&) { return ""; });
    Caller caller;
    StopWatch watch;
    {
        CURLRequestSender sender(server.url(), false);
        RequestBasedJSONRPC2Client client(sender, 1, true);
        client.callRemoteProcedure("first", ArrayValue(), &caller, 0);
        // Once the server has it, the first call no longer waits in the queue, so 100 more fit and
        // the 101st is refused.
        EXPECT_TRUE(waitUntil([&] { return server.requests().size() == 1; }));
        for (int id = 1; id <= 101; ++id) client.callRemoteProcedure("more", ArrayValue(), &caller, id);
        client.update();
        EXPECT_THAT(caller.answers, testing::ElementsAre(testing::StartsWith("101 error")));
    }
    // The server gives no answer, so this shows that the destructors break off the transfer.
    EXPECT_LT(watch.getSecs(), 2);
    // The calls that were still open end without a word to the caller, who outlives the client.
    EXPECT_EQ(caller.answers.size(), 1u);
    EXPECT_EQ(server.requests().size(), 1u);
}
