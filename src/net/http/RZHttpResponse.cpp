#include "net/http/RZHttpResponse.h"

#include "framework/json/Parser.h"
#include "net/http/BodyEnvelope.h"

void RZHttpResponse::readJson(const Session::Key& key) {
    const auto parser = std::make_shared<rizud::alt_json::Parser>();
    parser->parse(m_body.c_str());
    if (auto plain = BodyEnvelope::unwrap(key, parser->root)) {
        m_body = std::move(*plain);
        parser->parse(m_body.c_str());
    }
    m_json = {parser, parser->root};
}
