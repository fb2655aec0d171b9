#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "framework/json/JsonTree.h"

// A JSON text of a test, parsed. "'" stands for '"'.
class Json : public JsonTree {
public:
    explicit Json(std::string text) : JsonTree(withQuotes(text)) { EXPECT_TRUE(*this) << text; }

private:
    static const std::string& withQuotes(std::string& text) {
        std::ranges::replace(text, '\'', '"');
        return text;
    }
};
