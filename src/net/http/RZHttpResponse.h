#pragma once

#include <string>

#include "framework/json/JsonTree.h"
#include "framework/net/WebRequest.h"
#include "net/session/Session.h"

// A server's answer. The transfer's thread has deciphered and parsed it already.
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
    const JsonTree& json() const { return m_json; }

private:
    int m_tag;
    int m_statusCode;
    lussetBase::Net::WebHeaders m_headers;
    std::string m_body;
    JsonTree m_json;
};
