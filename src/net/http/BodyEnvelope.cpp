#include "net/http/BodyEnvelope.h"

#include "framework/archive/LussetKey.h"
#include "framework/archive/RB159.h"
#include "framework/json/Parser.h"
#include "framework/json/ValueMediator.h"
#include "net/Session.h"

namespace BodyEnvelope {

namespace {

using rizud::alt_json::Parser;
using rizud::alt_json::ValueMediator;
namespace RB159 = lussetBase::Data::RB159;

bool mayBeWrapped(const std::string& body) {
    // Spares large replies a second reading.
    return body.substr(0, 64).find("\"encoded\"") != std::string::npos;
}

bool isWrapped(const Parser& json) {
    return ValueMediator::asBoolean(ValueMediator::getValue(json.root, "encoded"), false);
}

}  // namespace

std::optional<std::string> wrap(const std::string& body) {
    const auto key = Session::instance().bodyKey();
    if (body.empty() || !key) {
        return body;
    }
    if (Parser json; mayBeWrapped(body) && json.parse(body.c_str()) == 0 && isWrapped(json)) {
        return body;
    }
    const auto text = RB159::encode(*key, body);
    return text ? std::optional("{\"encoded\":true,\"data\":\"" + *text + "\"}") : std::nullopt;
}

std::optional<std::string> unwrap(const std::string& body) {
    const auto key = Session::instance().bodyKey();
    Parser json;
    if (!key || !mayBeWrapped(body) || json.parse(body.c_str()) != 0 || !isWrapped(json)) {
        return std::nullopt;
    }
    const char* const data =
        ValueMediator::asString(ValueMediator::getValue(json.root, "data"), nullptr);
    auto plain = data ? RB159::decode(*key, data) : std::nullopt;
    if (plain) {
        plain->resize(std::char_traits<char>::length(plain->c_str()));
    }
    return plain;
}

}  // namespace BodyEnvelope
