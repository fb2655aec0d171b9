#include "framework/json/Generator.h"

namespace rizud::alt_json {

namespace {

// What yajl allows; beyond it, it would touch memory that is not its own.
constexpr int kMaxWrittenDepth = 127;

int resultOf(yajl_gen_status status) {
    switch (status) {
    case yajl_gen_status_ok: return GENERATOR_OK;
    case yajl_gen_invalid_number:
    case yajl_gen_invalid_string: return GENERATOR_INVALID_ARGUMENT;
    case yajl_max_depth_exceeded: return GENERATOR_TOO_DEEP;
    case yajl_gen_keys_must_be_strings:
    case yajl_gen_in_error_state:
    case yajl_gen_generation_complete: return GENERATOR_WRONG_STATE;
    case yajl_gen_no_buf: return GENERATOR_NO_BUFFER;
    }
    return GENERATOR_OTHER;
}

struct Writer {
    yajl_gen handle;

    yajl_gen_status operator()(std::monostate) const { return yajl_gen_null(handle); }
    yajl_gen_status operator()(bool value) const { return yajl_gen_bool(handle, value); }
    yajl_gen_status operator()(int64_t value) const { return yajl_gen_integer(handle, value); }
    yajl_gen_status operator()(uint64_t value) const {
        const std::string digits = std::to_string(value);
        return yajl_gen_number(handle, digits.data(), digits.size());
    }
    yajl_gen_status operator()(double value) const { return yajl_gen_double(handle, value); }
    yajl_gen_status operator()(std::string_view text) const {
        return yajl_gen_string(handle, reinterpret_cast<const unsigned char*>(text.data()),
                               text.size());
    }
};

}  // namespace

bool Generator::init(bool beautify) {
    m_depth = 0;
    m_handle.reset(yajl_gen_alloc(nullptr));
    return m_handle && yajl_gen_config(m_handle.get(), yajl_gen_validate_utf8, 1) &&
           yajl_gen_config(m_handle.get(), yajl_gen_beautify, beautify ? 1 : 0);
}

int Generator::open(yajl_gen_status (*write)(yajl_gen)) {
    if (!m_handle) {
        return GENERATOR_WRONG_STATE;
    }
    if (m_depth == kMaxWrittenDepth) {
        return GENERATOR_TOO_DEEP;
    }
    const int result = resultOf(write(m_handle.get()));
    m_depth += result == GENERATOR_OK;
    return result;
}

int Generator::close(yajl_gen_status (*write)(yajl_gen)) {
    if (!m_handle || m_depth == 0) {
        return GENERATOR_WRONG_STATE;
    }
    const int result = resultOf(write(m_handle.get()));
    m_depth -= result == GENERATOR_OK;
    return result;
}

int Generator::openObject() {
    return open(yajl_gen_map_open);
}

int Generator::closeObject() {
    return close(yajl_gen_map_close);
}

int Generator::openArray() {
    return open(yajl_gen_array_open);
}

int Generator::closeArray() {
    return close(yajl_gen_array_close);
}

int Generator::addKey(const char* key) {
    return m_handle && !key ? GENERATOR_INVALID_ARGUMENT : addValue(key);
}

int Generator::addKeyValue(const char* key, const Scalar& value) {
    const int result = addKey(key);
    return result == GENERATOR_OK ? addValue(value) : result;
}

int Generator::addValue(const Scalar& value) {
    return m_handle ? resultOf(std::visit(Writer{m_handle.get()}, value.m_value))
                    : GENERATOR_WRONG_STATE;
}

int Generator::getBuffer(const char** text, unsigned long* length) {
    if (!m_handle) {
        return GENERATOR_WRONG_STATE;
    }
    if (!text || !length) {
        return GENERATOR_INVALID_ARGUMENT;
    }
    const unsigned char* bytes = nullptr;
    const int result = resultOf(yajl_gen_get_buf(m_handle.get(), &bytes, length));
    *text = reinterpret_cast<const char*>(bytes);
    return result;
}

}  // namespace rizud::alt_json
