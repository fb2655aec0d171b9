#include "framework/json/ServerObject.h"

#include <string_view>

#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonText.h"
#include "framework/json/ValueMediator.h"

using rizud::alt_json::ValueMediator;

ServerObject::ServerObject(yajl_val value) : m_value(ValueMediator::asObject(value)) {}

yajl_val ServerObject::member(const char* name) const {
    const size_t count = ValueMediator::getCount(m_value);
    for (size_t tried = 0; tried < count; ++tried) {
        const size_t at = m_next;
        m_next = at + 1 < count ? at + 1 : 0;
        if (std::string_view(m_value->u.object.keys[at]) == name) {
            return m_value->u.object.values[at];
        }
    }
    return nullptr;
}

int64_t ServerObject::integer(const char* name, int64_t fallback) const {
    return ValueMediator::asInteger(member(name), fallback);
}

uint64_t ServerObject::id(const char* name) const {
    return ValueMediator::asIntegerExt(member(name), 0);
}

bool ServerObject::flag(const char* name, bool fallback) const {
    return ValueMediator::asBoolean(member(name), fallback);
}

std::string ServerObject::text(const char* name, const std::string& fallback) const {
    return ValueMediator::asString(member(name), fallback.c_str());
}

int64_t ServerObject::time(const char* name) const {
    const char* const text = ValueMediator::asString(member(name), nullptr);
    return text ? UtilityForDateTime::timeStrToSecond(text) : UtilityForDateTime::getUnsetTime();
}

std::string ServerObject::json(const char* name) const {
    const yajl_val value = member(name);
    return YAJL_IS_OBJECT(value) || YAJL_IS_ARRAY(value) ? rizud::alt_json::jsonText(value) : "";
}

std::span<const yajl_val> ServerObject::items(const char* name) const {
    return arrayItems(member(name));
}
