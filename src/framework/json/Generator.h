#pragma once

#include <yajl/yajl_gen.h>

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

namespace rizud::alt_json {

enum GENERATOR_RESULT : int {
    GENERATOR_OK = 0,
    GENERATOR_INVALID_ARGUMENT = 1,  // also a text that is not UTF-8 and a number without a value
    GENERATOR_TOO_DEEP = 4,
    GENERATOR_WRONG_STATE = 5,  // not initialised, a key missing, or the text complete
    GENERATOR_NO_BUFFER = 6,
    GENERATOR_OTHER = 7,
};

// A single value to write; null when it is made of nothing.
class Scalar {
public:
    Scalar() = default;
    Scalar(std::same_as<bool> auto value) : m_value(value) {}
    Scalar(std::signed_integral auto value) : m_value(int64_t{value}) {}
    template <std::unsigned_integral Number>
    requires(!std::same_as<Number, bool>) Scalar(Number value) : m_value(uint64_t{value}) {}
    Scalar(double value) : m_value(value) {}
    Scalar(const char* text) : m_value(std::string_view(text ? text : "")) {}
    Scalar(std::string_view text) : m_value(text) {}
    Scalar(const std::string& text) : m_value(std::string_view(text)) {}

private:
    friend class Generator;
    std::variant<std::monostate, bool, int64_t, uint64_t, double, std::string_view> m_value;
};

// Writes a JSON text call by call. Calls answer a GENERATOR_RESULT.
class Generator {
public:
    // Starts an empty text; false when there is no memory.
    bool init(bool beautify);

    int openObject();
    int closeObject();
    int openArray();
    int closeArray();

    int addKey(const char* key);
    int addKeyValue(const char* key, const Scalar& value = {});
    int addValue(const Scalar& value = {});

    // The text so far; it stays the generator's, until the next call.
    int getBuffer(const char** text, unsigned long* length);

private:
    struct Deleter {
        void operator()(yajl_gen handle) const { yajl_gen_free(handle); }
    };

    int open(yajl_gen_status (*write)(yajl_gen));
    int close(yajl_gen_status (*write)(yajl_gen));

    std::unique_ptr<yajl_gen_t, Deleter> m_handle;
    int m_depth = 0;
};

}  // namespace rizud::alt_json
