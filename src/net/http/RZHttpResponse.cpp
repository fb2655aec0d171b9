/*
 * Parses a body as JSON, and once more after unwrapping if it was an envelope.
 */
#include "net/http/RZHttpResponse.h"

#include "net/http/BodyEnvelope.h"

void RZHttpResponse::readJson(const Session::Key& key) {
    m_json = JsonTree(m_body);
    if (auto plain = BodyEnvelope::unwrap(key, m_json)) {
        m_body = std::move(*plain);
        m_json = JsonTree(m_body);
    }
}
