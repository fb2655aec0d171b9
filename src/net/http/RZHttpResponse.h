#pragma once

#include <yajl/yajl_tree.h>

#include <map>
#include <memory>
#include <optional>
#include <string>

// A server's answer. It is read and taken apart on the transfer's thread; the main thread only
// looks at it, and keeps it by a copy, which shares the JSON tree.
class RZHttpResponse {
public:
    RZHttpResponse() = default;
    RZHttpResponse(int tag, int statusCode, std::map<std::string, std::string> headers,
                   std::string rawBody);
    // The same with its JSON read; a download stays as it came.
    static RZHttpResponse readJson(RZHttpResponse response);

    int getTag() const { return m_tag; }
    int getStatusCode() const { return m_statusCode; }  // -1 when none was reported
    const std::map<std::string, std::string>& getResponseHeader() const { return m_headers; }
    // The text, deciphered where it was wrapped.
    const std::string& getResponseBody() const { return m_plainBody ? *m_plainBody : m_rawBody; }
    // The bytes as they came.
    const std::string& getResponseRawBody() const { return m_rawBody; }
    // Null when the body is not JSON.
    yajl_val json() const { return m_json.get(); }

private:
    int m_tag = 0;
    int m_statusCode = -1;
    std::map<std::string, std::string> m_headers;
    std::string m_rawBody;
    std::optional<std::string> m_plainBody;
    std::shared_ptr<yajl_val_s> m_json;
};
