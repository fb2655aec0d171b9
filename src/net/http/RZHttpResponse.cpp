#include "net/http/RZHttpResponse.h"

#include "framework/json/Parser.h"
#include "net/http/BodyEnvelope.h"

RZHttpResponse::RZHttpResponse(int tag, int statusCode, std::map<std::string, std::string> headers,
                               std::string rawBody)
    : m_tag(tag),
      m_statusCode(statusCode),
      m_headers(std::move(headers)),
      m_rawBody(std::move(rawBody)) {}

RZHttpResponse RZHttpResponse::readJson(RZHttpResponse response) {
    response.m_plainBody = BodyEnvelope::unwrap(response.m_rawBody);
    const auto parser = std::make_shared<rizud::alt_json::Parser>();
    if (parser->parse(response.getResponseBody().c_str()) == 0) {
        response.m_json = {parser, parser->root};
    }
    return response;
}
