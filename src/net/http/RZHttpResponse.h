#pragma once

#include <yajl/yajl_tree.h>

#include <memory>
#include <string>

#include "framework/net/WebRequest.h"
#include "net/session/Session.h"

// A server's answer. The transfer's thread has deciphered and parsed it already; whoever needs it
// for longer than the callback keeps a copy, which shares the JSON tree.
class RZHttpResponse {
public:
    RZHttpResponse(int tag, int statusCode, lussetBase::Net::WebHeaders headers, std::string body)
        : m_tag(tag),
          m_statusCode(statusCode),
          m_headers(std::move(headers)),
          m_body(std::move(body)) {}

    // Deciphers the body if it is wrapped, and parses it. Downloads do without.
    void readJson(const Session::Key& key);

    int getTag() const { return m_tag; }
    int getStatusCode() const { return m_statusCode; }
    const lussetBase::Net::WebHeaders& getResponseHeader() const { return m_headers; }
    // Of a download: the bytes as they came.
    const std::string& getResponseBody() const { return m_body; }
    // Null when the body is not JSON.
    yajl_val json() const { return m_json.get(); }

private:
    int m_tag;
    int m_statusCode;
    lussetBase::Net::WebHeaders m_headers;
    std::string m_body;
    std::shared_ptr<yajl_val_s> m_json;
};
