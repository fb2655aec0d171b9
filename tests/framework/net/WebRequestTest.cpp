#include "framework/net/WebRequest.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <zlib.h>

#include <ctime>

#include "framework/core/Artillery.h"
#include "framework/core/ResultCode.h"
#include "framework/core/SafeFile.h"
#include "framework/net/AsyncWebRequestWorker.h"
#include "framework/net/HKURL.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/ScriptedServer.h"

using namespace lussetBase::Net;
using testing::ElementsAre;
using Connection = ScriptedServer::Connection;

namespace {

// What the listener of one request was told.
struct Record {
    std::vector<uint32_t> events;  // without the data
    std::string body;

    WebRequest::Listener listener() {
        return [this](tagWebRequestEvent event, WebRequest&, std::string_view data) {
            body += data;
            if (event != EVENT_DATA) {
                events.push_back(event);
            }
        };
    }
};

// The window's bits tell the form, as zlib has them.
std::string pack(const std::string& text, int windowBits) {
    z_stream stream{};
    deflateInit2(&stream, 9, Z_DEFLATED, windowBits, 8, Z_DEFAULT_STRATEGY);
    std::string packed(deflateBound(&stream, text.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::string gzip(const std::string& text) {
    return pack(text, 31);
}

std::string reply(const std::string& headers, const std::string& body) {
    return "HTTP/1.1 200 OK\r\n" + headers + "\r\n" + body;
}

std::string withLength(const std::string& body, const std::string& headers = "") {
    return reply(headers + "Content-Length: " + std::to_string(body.size()) + "\r\n", body);
}

// Reads the request before; somebody may want to see it.
ScriptedServer::Script sends(std::string bytes, std::string* received = nullptr) {
    return [bytes = std::move(bytes), received](Connection& client) {
        const std::string request = client.read();
        if (received) {
            *received = request;
        }
        client.send(bytes);
    };
}

TEST(HKURLTest, readsAddresses) {
    struct Case {
        const char* text;
        const char* host;
        const char* path;
        int port;
        int defaultPort;
    };
    const Case cases[] = {
        {"https://a.example", "a.example", "/", 443, 443},
        {"https://a.example:8443/api?x=1", "a.example", "/api?x=1", 8443, 443},
        {"HTTP://a.example/", "a.example", "/", 80, 80},
        {"abc://a.example/x", "a.example", "/x", -1, 0},
        {"https://a.example:443@b.example/", "b.example", "/", 443, 443},
    };
    for (const Case& c : cases) {
        HKURL url;
        EXPECT_EQ(url.parse(c.text), LT_SUCCESS) << c.text;
        EXPECT_EQ(url.host, c.host);
        EXPECT_EQ(url.path, c.path);
        EXPECT_EQ(url.port, c.port);
        EXPECT_EQ(url.defaultPort, c.defaultPort);
    }
    HKURL url;
    for (const char* text : {"a.example", "", "https://a.example:99999/"}) {
        EXPECT_EQ(url.parse(text), LT_FAILURE) << text;
        EXPECT_EQ(url.host, "");
    }
}

TEST(WebRequestTest, sendsHeadersByNameAndTheBody) {
    std::string received;
    const ScriptedServer server(sends(withLength("ok"), &received));
    WebRequest request(server.url("/api?x=1"), WebRequest::METHOD_POST);
    request.setRequestHeader("X-SESSION", "1");
    request.setRequestHeader("connection", "close");
    request.setRequestHeader("X-SESSION", "2");
    request.setRequestHeader("Authorization", "Basic x");
    request.setRequestBody(std::string("a\0b", 3));
    EXPECT_TRUE(request.beginGetResponse());
    EXPECT_THAT(received, testing::StartsWith("POST /api?x=1 HTTP/1.1\r\n"));
    EXPECT_THAT(received, testing::EndsWith(std::string("\r\n\r\na\0b", 7)));
    const std::string headers =
        "Authorization: Basic x\r\nconnection: close\r\n"
        "Content-Type: application/x-www-form-urlencoded\r\n"
        "X-SESSION: 2\r\n";
    EXPECT_THAT(received, testing::HasSubstr(headers));
}

TEST(WebRequestTest, usesTheFourMethods) {
    const std::pair<WebRequest::tagMETHOD, std::string> cases[] = {
        {WebRequest::METHOD_GET, "GET / HTTP/1.1"},
        {WebRequest::METHOD_DELETE, "DELETE / HTTP/1.1"},
        {WebRequest::METHOD_POST, "POST / HTTP/1.1"},
        {WebRequest::METHOD_PUT, "PUT / HTTP/1.1"},
    };
    for (const auto& [method, line] : cases) {
        std::string received;
        const ScriptedServer server(sends(withLength("ok"), &received));
        WebRequest request(server.url(), method);
        EXPECT_TRUE(request.beginGetResponse());
        EXPECT_EQ(received.substr(0, line.size()), line);
        EXPECT_EQ(received.find("Content-Length: 0") != std::string::npos,
                  (method & WebRequest::METHOD_POST) != 0);
    }
}

TEST(WebRequestTest, tellsWhatTheServerAnswers) {
    const ScriptedServer server([](Connection& client) {
        client.read();
        client.send("HTTP/1.1 100 Continue\r\n\r\n");
        client.send(
            "HTTP/1.1 404 Not Found\r\ncontent-length: 4\r\nx-empty:\r\nX-A: 1\r\n"
            "X-A: 2\r\n\r\ngone");
    });
    Record record;
    WebRequest request(server.url(), WebRequest::METHOD_GET);
    request.setListener(record.listener());
    EXPECT_TRUE(request.beginGetResponse());
    EXPECT_THAT(record.events,
                ElementsAre(EVENT_STARTED, EVENT_RESPONSE, EVENT_RESPONSE, EVENT_COMPLETED));
    EXPECT_EQ(record.body, "gone");
    EXPECT_EQ(request.getResponseCode(), 404);
    EXPECT_EQ(request.getContentLength(), 4);
    EXPECT_EQ(request.getResponseHeaders().at("Content-Length"), "4");
    EXPECT_EQ(request.getResponseHeaders().at("X-Empty"), "");
    EXPECT_EQ(request.getResponseHeaders().at("X-A"), "2");
}

struct Fault {
    const char* name;
    ScriptedServer::Script script;
    uint32_t end;
    std::string body = "";
};

// With and without TLS.
struct FaultTest : testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(Tls, FaultTest, testing::Bool());

TEST_P(FaultTest, endsOnceWhateverTheServerDoes) {
    const DeviceFolder folder;
    const TestCertificate own("localhost");
    ASSERT_TRUE(writeFileSafely(folder.path("own"), own.certificate));
    const std::string text = "some text that is long enough to be cut";
    const std::string packed = gzip(text);
    const std::string zip = "Content-Encoding: gzip\r\n";
    const auto endless = [](std::string start, std::string more) {
        return [=](Connection& client) {
            client.read();
            client.send(start);
            while (client.send(more)) {
            }
        };
    };
    const Fault faults[] = {
        {"whole", sends(withLength(text)), EVENT_COMPLETED, text},
        {"empty", sends(withLength("")), EVENT_COMPLETED},
        {"until the end", sends(reply("", text)), EVENT_COMPLETED, text},
        {"packed", sends(withLength(packed, zip)), EVENT_COMPLETED, text},
        {"in two members", sends(withLength(gzip("some") + gzip(" more"), zip)), EVENT_COMPLETED,
         "some more"},
        {"packed and padded", sends(withLength(packed + std::string(8, '\0'), zip)),
         EVENT_COMPLETED, text},
        {"deflate", sends(withLength(pack(text, 15), "Content-Encoding: Deflate\r\n")),
         EVENT_COMPLETED, text},
        {"deflate without its head",
         sends(withLength(pack(text, -15), "content-encoding: deflate\r\n")), EVENT_COMPLETED,
         text},
        {"no packing", sends(withLength(text, "Content-Encoding:\r\n")), EVENT_COMPLETED, text},
        {"pieces", sends(reply("Transfer-Encoding: chunked\r\n", "4\r\nsome\r\n0\r\n\r\n")),
         EVENT_COMPLETED, "some"},
        {"nothing", sends(""), EVENT_ERROR_SOCKET},
        {"no HTTP", sends("hello\r\n\r\n"), EVENT_ERROR_SOCKET},
        {"half a header", sends("HTTP/1.1 200 OK\r\nContent-"), EVENT_ERROR_SOCKET},
        {"cut short", sends(reply("Content-Length: 9\r\n", "some")), EVENT_ERROR_SOCKET},
        {"negative length", sends(reply("Content-Length: -4\r\n", "some")), EVENT_ERROR_SOCKET},
        {"cut piece", sends(reply("Transfer-Encoding: chunked\r\n", "9\r\nsome")),
         EVENT_ERROR_SOCKET},
        {"wrong piece", sends(reply("Transfer-Encoding: chunked\r\n", "xyz\r\nsome")),
         EVENT_ERROR_SOCKET},
        {"broken packing", sends(withLength("no gzip at all", zip)), EVENT_ERROR_SOCKET},
        {"cut packing", sends(withLength(packed.substr(0, 20), zip)), EVENT_ERROR_SOCKET},
        {"endless body", endless(reply("", ""), std::string(100'000, 'x')), EVENT_ERROR_SOCKET},
        {"endless headers",
         endless("HTTP/1.1 200 OK\r\n", "X-A: " + std::string(9'000, 'x') + "\r\n"),
         EVENT_ERROR_SOCKET},
        {"packed bomb", sends(withLength(gzip(std::string(20'000'000, 'x')), zip)),
         EVENT_ERROR_SOCKET},
        {"silence", [](Connection& client) { client.stall(); }, EVENT_ERROR_TIMEOUT},
        {"silence within the body",
         [](Connection& client) {
             client.read();
             client.send(reply("Content-Length: 9\r\n", "some"));
             client.stall();
         },
         EVENT_ERROR_TIMEOUT},
        {"reset",
         [](Connection& client) {
             client.read();
             client.breakOff();
         },
         EVENT_ERROR_SOCKET},
    };
    for (const Fault& fault : faults) {
        const ScriptedServer server(fault.script, GetParam() ? &own : nullptr);
        Record record;
        WebRequest request(server.url(), WebRequest::METHOD_GET);
        request.setListener(record.listener());
        request.setSSLCertificate(folder.path("own"));
        request.enableHttpDeflate(true);
        request.setReplyLimit(10'000'000);
        // A busy machine may need long for the others.
        request.setStallTimeout(fault.end == EVENT_ERROR_TIMEOUT ? 300 : 60'000);
        EXPECT_EQ(request.beginGetResponse(), fault.end == EVENT_COMPLETED) << fault.name;
        EXPECT_EQ(record.events.front(), EVENT_STARTED) << fault.name;
        EXPECT_EQ(record.events.back(), fault.end) << fault.name;
        EXPECT_EQ(std::count_if(record.events.begin(), record.events.end(),
                                [](uint32_t event) {
                                    return event == EVENT_COMPLETED || (event & EVENT_ERROR);
                                }),
                  1)
            << fault.name;
        if (fault.end == EVENT_COMPLETED) {
            EXPECT_EQ(record.body, fault.body) << fault.name;
        }
    }
}

TEST(WebRequestTest, limitsTheWholeTimeOnlyWhenAsked) {
    const ScriptedServer server([](Connection& client) {
        client.read();
        client.send(reply("Content-Length: 25\r\n", ""));
        for (int i = 0; i < 25 && client.send("x"); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
    });
    for (const auto& [timeout, end] : {std::pair{200, EVENT_ERROR_TIMEOUT}, {0, EVENT_COMPLETED}}) {
        Record record;
        WebRequest request(server.url(), WebRequest::METHOD_GET);
        request.setListener(record.listener());
        request.setTimeout(timeout);
        request.setStallTimeout(2000);
        request.beginGetResponse();
        EXPECT_EQ(record.events.back(), end);
    }
}

TEST(WebRequestTest, trustsOnlyTheGivenCertificate) {
    const DeviceFolder folder;
    const TestCertificate own("localhost");
    const TestCertificate other("localhost");
    const TestCertificate stranger("elsewhere.example");
    const TestCertificate old("localhost", -1);
    struct Case {
        const char* name;
        const TestCertificate& served;
        const TestCertificate* trusted;
        uint32_t end;
    };
    const Case cases[] = {
        {"own", own, &own, EVENT_COMPLETED},
        {"none", own, nullptr, EVENT_ERROR_SOCKET},
        {"other key", own, &other, EVENT_ERROR_SOCKET},
        {"other host", stranger, &stranger, EVENT_ERROR_SOCKET},
        {"expired", old, &old, EVENT_ERROR_SOCKET},
    };
    for (const Case& c : cases) {
        const ScriptedServer server(sends(withLength("secret")), &c.served);
        Record record;
        WebRequest request(server.url(), WebRequest::METHOD_GET);
        request.setListener(record.listener());
        if (c.trusted) {
            ASSERT_TRUE(writeFileSafely(folder.path(c.name), c.trusted->certificate));
            EXPECT_EQ(request.setSSLCertificate(folder.path(c.name)), LT_SUCCESS);
        }
        EXPECT_EQ(request.setSSLCertificate("missing.pem"), LT_FAILURE);
        request.beginGetResponse();
        if (c.end == EVENT_COMPLETED) {
            EXPECT_THAT(record.events, ElementsAre(EVENT_STARTED, EVENT_RESPONSE, EVENT_COMPLETED));
        } else {
            EXPECT_THAT(record.events, ElementsAre(EVENT_STARTED, c.end)) << c.name;
        }
        EXPECT_EQ(record.body, c.end == EVENT_COMPLETED ? "secret" : "") << c.name;
    }
}

TEST(WebRequestTest, takesAllCertificatesOfAFolderWhateverTheirNames) {
    const DeviceFolder folder;
    const TestCertificate own("localhost");
    const TestCertificate other("elsewhere.example");
    ASSERT_TRUE(writeFileSafely(folder.path("1d3472b9.0"), other.certificate));
    ASSERT_TRUE(writeFileSafely(folder.path("5ed36f99.0"), own.certificate));
    const ScriptedServer server(sends(withLength("ok")), &own);
    WebRequest request(server.url(), WebRequest::METHOD_GET);
    EXPECT_EQ(request.setSSLCertificate(folder.path("")), LT_SUCCESS);
    EXPECT_TRUE(request.beginGetResponse());
}

TEST(WebRequestTest, survivesATlsPeerThatBreaksOff) {
    const DeviceFolder folder;
    const TestCertificate own("localhost");
    const ScriptedServer server([](Connection& client) { client.breakOff(); }, &own);
    ASSERT_TRUE(writeFileSafely(folder.path("own"), own.certificate));
    WebRequest request(server.url(), WebRequest::METHOD_POST);
    request.setRequestBody(std::string(5'000'000, 'x'));
    request.setSSLCertificate(folder.path("own"));
    EXPECT_FALSE(request.beginGetResponse());
}

TEST(WebRequestTest, refusesOtherProtocols) {
    for (const char* url : {"file:///etc/passwd", "ftp://localhost/", "nothing", ""}) {
        Record record;
        WebRequest request(url, WebRequest::METHOD_GET);
        request.setListener(record.listener());
        EXPECT_FALSE(request.beginGetResponse()) << url;
        EXPECT_THAT(record.events, ElementsAre(EVENT_STARTED, EVENT_ERROR_SOCKET));
    }
}

TEST(WebRequestTest, waitsWithoutWorkAndCanBeAborted) {
    const ScriptedServer server([](Connection& client) { client.stall(); });
    Record record;
    auto request = std::make_shared<WebRequest>(server.url(), WebRequest::METHOD_GET);
    request->setListener(record.listener());
    {
        lussetBase::Threading::Artillery worker;
        worker.schedule(new AsyncWebRequestWorker(request),
                        lussetBase::Threading::ARTILLERY_PUSH_BACK);
        const std::clock_t before = std::clock();
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        EXPECT_LT(std::clock() - before, CLOCKS_PER_SEC / 10);
        request->abort();
    }
    EXPECT_THAT(record.events, ElementsAre(EVENT_STARTED, EVENT_ERROR_ABORTED));
}

TEST(WebRequestTest, canBeAbortedByItsListener) {
    const ScriptedServer server(sends(withLength("some")));
    std::vector<uint32_t> events;
    WebRequest request(server.url(), WebRequest::METHOD_GET);
    request.setListener([&](tagWebRequestEvent event, WebRequest& running, std::string_view) {
        events.push_back(event);
        running.abort();
    });
    EXPECT_FALSE(request.beginGetResponse());
    EXPECT_THAT(events, ElementsAre(EVENT_STARTED, EVENT_ERROR_ABORTED));
}

TEST(WebRequestTest, endsWhenItsJobIsCancelled) {
    Record record;
    auto request = std::make_shared<WebRequest>("http://localhost:1/", WebRequest::METHOD_GET);
    request->setListener(record.listener());
    lussetBase::Threading::Artillery worker;
    worker.pause();
    worker.schedule(new AsyncWebRequestWorker(request), lussetBase::Threading::ARTILLERY_PUSH_BACK);
    worker.cancelAll();
    EXPECT_THAT(record.events, ElementsAre(EVENT_STARTED, EVENT_ERROR_ABORTED));
    EXPECT_EQ(request.use_count(), 1);
}

}  // namespace
