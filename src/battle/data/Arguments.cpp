/*
 * Stores each parameter as text and converts it anew whenever a getter asks, so one value can be
 * read as a number, a text or a list. The getters go through find, where a null pointer means a
 * missing key. The criteria are the one result that is kept; read, set and remove drop it because
 * it is derived from the texts.
 */
#include "battle/data/Arguments.h"

#include <array>
#include <charconv>

#include "battle/data/EffectNumbers.h"
#include "battle/data/SkillData.h"
#include "framework/core/TextTools.h"
#include "framework/json/Generator.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/UtilityForJson.h"

namespace Quest {

namespace {

// Without an exponent, which reading it as a whole number would stop at.
std::string plainNumber(double number) {
    // Written out in full, 1e300 alone takes 301 digits, so the buffer has to be this large.
    std::array<char, 400> digits;
    const auto end = std::to_chars(digits.begin(), digits.end(), number, std::chars_format::fixed);
    // to_chars writes no closing zero, so the text ends at end.ptr.
    return {digits.data(), end.ptr};
}

// Lists hold numbers, texts and flags, and lists of these.
std::string listText(yajl_val list, bool isInner = false) {
    std::vector<std::string> elements;
    for (const yajl_val element : arrayItems(list)) {
        // One level of nesting is kept. Deeper lists, objects and nulls vanish without leaving a
        // gap: [1, [2, [3]], null, 4] becomes [1, [2], 4], and later elements move up.
        if (YAJL_IS_ARRAY(element) && !isInner) {
            elements.push_back(listText(element, true));
        } else if (!YAJL_IS_ARRAY(element) && !YAJL_IS_OBJECT(element) && !YAJL_IS_NULL(element)) {
            elements.push_back(rizud::alt_json::jsonText(element));
        }
    }
    return rizud::alt_json::jsonArray(elements);
}

}  // namespace

// Merges into what is there: keys the object lacks keep their text, and so do those whose new
// value is an object or null.
void Arguments::read(yajl_val object) {
    m_criteria.reset();
    for (const auto& [key, value] : objectMembers(object)) {
        // Has to come before the test for a double, as yajl marks whole numbers as both. As a
        // double, an id above 2^53 could lose its last digits.
        if (YAJL_IS_INTEGER(value)) {
            m_texts[key] = std::to_string(YAJL_GET_INTEGER(value));
        } else if (YAJL_IS_DOUBLE(value)) {
            m_texts[key] = plainNumber(YAJL_GET_DOUBLE(value));
        } else if (YAJL_IS_STRING(value)) {
            m_texts[key] = YAJL_GET_STRING(value);
        } else if (YAJL_IS_TRUE(value) || YAJL_IS_FALSE(value)) {
            // Digits rather than words, so that integer() can read a flag.
            m_texts[key] = YAJL_IS_TRUE(value) ? "1" : "0";
        } else if (YAJL_IS_ARRAY(value)) {
            m_texts[key] = listText(value);
        }
    }
}

const std::string* Arguments::find(const char* key) const {
    const auto found = m_texts.find(key);
    return found == m_texts.end() ? nullptr : &found->second;
}

int64_t Arguments::integer(const char* key, int64_t fallback) const {
    const std::string* const text = find(key);
    return text ? UtilityForKorvel::stringToBigint(*text) : fallback;
}

double Arguments::number(const char* key, double fallback) const {
    const std::string* const text = find(key);
    return text ? UtilityForKorvel::stringToDouble(*text) : fallback;
}

std::string Arguments::text(const char* key, const std::string& fallback) const {
    const std::string* const text = find(key);
    return text ? *text : fallback;
}

std::vector<int> Arguments::integers(const char* key) const {
    const std::string* const text = find(key);
    return text ? UtilityForJson::json2vector<int>(*text) : std::vector<int>();
}

std::vector<uint64_t> Arguments::ids(const char* key) const {
    const std::string* const text = find(key);
    return text ? UtilityForJson::json2vector<uint64_t>(*text) : std::vector<uint64_t>();
}

std::vector<double> Arguments::numbers(const char* key) const {
    const std::string* const text = find(key);
    return text ? UtilityForJson::json2vector<double>(*text) : std::vector<double>();
}

std::vector<std::string> Arguments::strings(const char* key) const {
    const std::string* const text = find(key);
    return text ? UtilityForJson::json2vector<std::string>(*text) : std::vector<std::string>();
}

std::vector<SkillEffect> Arguments::effects(const char* key) const {
    std::vector<SkillEffect> effects;
    if (const std::string* const text = find(key)) {
        // Parsed again at every call, so a caller in a loop does well to keep the result.
        const JsonTree tree(*text);
        readValue(effects, tree);
    }
    return effects;
}

const Criteria& Arguments::criteria() const {
    if (!m_criteria) {
        // Copies made after this share the object. Don't hold the reference across a read, set or
        // remove, which let go of it.
        m_criteria = std::make_shared<EffectNumbers>(*this);
    }
    return *m_criteria;
}

void Arguments::set(const std::string& key, std::string text) {
    m_texts[key] = std::move(text);
    m_criteria.reset();
}

void Arguments::remove(const std::string& key) {
    m_texts.erase(key);
    m_criteria.reset();
}

}  // namespace Quest
