#pragma once

#include <string>

#include "net/http/HttpStatus.h"

enum HTTP_ERROR : int {
    HTTP_ERROR_NONE = 0,
    HTTP_ERROR_SOCKET = 1,
    HTTP_ERROR_STATUS = 2,  // the answer's status is not accepted; the message is its body
    HTTP_ERROR_TIMEOUT = 3,
    HTTP_ERROR_UNKNOWN = 4,
};

// A request that failed.
class RZHttpError {
public:
    RZHttpError() = default;
    RZHttpError(HTTP_ERROR type, std::string message, int tag, int statusCode = -1,
                bool hasLostTry = false)
        : m_type(type),
          m_message(std::move(message)),
          m_tag(tag),
          m_statusCode(statusCode),
          m_hasLostTry(hasLostTry) {}

    HTTP_ERROR getType() const { return m_type; }
    const std::string& getMessage() const { return m_message; }
    int getTag() const { return m_tag; }
    int getStatusCode() const { return m_statusCode; }  // -1 when there was none
    // The server has done nothing of what it was asked for. After any other error it may have, also
    // when it refuses to do it again after a try whose answer was lost.
    bool isRefusal() const { return m_statusCode >= 400 && m_statusCode < 500 && !m_hasLostTry; }
    // Nothing was done, since what it belongs to is over or under maintenance.
    bool isClosure() const { return m_statusCode == HTTP_STATUS_CLOSED && !m_hasLostTry; }

private:
    HTTP_ERROR m_type = HTTP_ERROR_NONE;
    std::string m_message;
    int m_tag = 0;
    int m_statusCode = -1;
    bool m_hasLostTry = false;
};
