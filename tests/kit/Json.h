#pragma once

#include <gtest/gtest.h>

#include "framework/json/Parser.h"

// A parsed JSON text that can be handed over as its root. "'" stands for '"'.
class Json {
public:
    explicit Json(std::string text) {
        std::ranges::replace(text, '\'', '"');
        EXPECT_EQ(m_parser.parse(text.c_str()), 0) << text;
    }

    operator yajl_val() const { return m_parser.root; }

private:
    rizud::alt_json::Parser m_parser;
};
