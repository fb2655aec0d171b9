#include <gtest/gtest.h>

#include <cmath>

#include "framework/json/Generator.h"
#include "framework/json/JsonLoader.h"
#include "framework/json/JsonWriter.h"
#include "framework/json/Parser.h"
#include "framework/json/ValueMediator.h"

using namespace rizud::alt_json;
using lussetBase::Data::JsonLoader;
using lussetBase::Data::JsonWriter;

namespace {

yajl_val get(const Parser& parser, const char* path) {
    return ValueMediator::getValue(parser.root, path);
}

std::string textOf(Generator& generator) {
    const char* text = nullptr;
    unsigned long length = 0;
    EXPECT_EQ(generator.getBuffer(&text, &length), GENERATOR_OK);
    return std::string(text, length);
}

TEST(ParserTest, takesOneWholeValueOnly) {
    const std::string deep(100'000, '[');
    const std::pair<const char*, int> cases[] = {
        {"{\"a\":1}", 0},  {"123", 0},          {"/* \" */ [1, // [\"\n 2]", 0},
        {"", 2},           {"  \n", 2},         {"[1] x", 2},
        {"[1", 2},         {"{\"a\":", 2},      {"\"\xC3(\"", 2},
        {"\"\\u12", 2},    {"\"\\uD800\\u", 2}, {"\"\\", 2},
        {deep.c_str(), 2},
    };
    for (const auto& [text, result] : cases) {
        Parser parser;
        EXPECT_EQ(parser.parse(text), result) << std::string(text).substr(0, 80);
        EXPECT_EQ(parser.root != nullptr, result == 0);
    }
}

TEST(ParserTest, refusesNestingThatNoBracketInTextsOrCommentsHides) {
    const std::string depth(5'000, '[');
    const std::string end(5'000, ']');
    for (const std::string start : {"", "/*\"*/", "//\"\n", "[\"\\\"\",", "[\"]]]]\","}) {
        Parser parser;
        const std::string close = start.starts_with('[') ? "]" : "";
        EXPECT_EQ(parser.parse((start + depth + end + close).c_str()), 2) << start;
    }
    Parser parser;
    EXPECT_EQ(parser.parse(("[\"" + depth + "\"]").c_str()), 0);
}

TEST(ParserTest, keepsItsTreeOnlyForANullText) {
    Parser parser;
    ASSERT_EQ(parser.parse("[7]"), 0);
    EXPECT_EQ(parser.parse(nullptr), 1);
    EXPECT_EQ(ValueMediator::getLength(parser.root), 1u);
    EXPECT_EQ(parser.parse("["), 2);
    EXPECT_EQ(parser.root, nullptr);
}

TEST(ValueMediatorTest, walksPathsOfKeys) {
    Parser parser;
    ASSERT_EQ(parser.parse(R"({"a":{"":{"b":5},"c":null},"d":[1,2],"a":7,"e":"x"})"), 0);
    EXPECT_EQ(ValueMediator::asInteger(get(parser, "a//b"), -1), 5);
    EXPECT_EQ(get(parser, "/a/"), get(parser, "a"));
    EXPECT_TRUE(YAJL_IS_NULL(get(parser, "a/c")));
    for (const char* missing : {"a/x", "d/0", "e/x", "a/c/x", "A"}) {
        EXPECT_EQ(get(parser, missing), nullptr) << missing;
    }
    EXPECT_EQ(get(parser, nullptr), nullptr);
    EXPECT_EQ(ValueMediator::getCount(parser.root), 4u);
    EXPECT_EQ(ValueMediator::getLength(parser.root), 0u);
    const yajl_val array = get(parser, "d");
    EXPECT_EQ(ValueMediator::asInteger(ValueMediator::getValue(array, 1), -1), 2);
    EXPECT_EQ(ValueMediator::getValue(array, -1), nullptr);
    EXPECT_EQ(ValueMediator::getValue(array, 2), nullptr);
    EXPECT_EQ(ValueMediator::getCount(array), 0u);
}

TEST(ValueMediatorTest, convertsNothing) {
    struct Case {
        const char* text;
        long long integer;
        unsigned long long unsignedInteger;
        double real;
        const char* number;
        const char* string;
        bool boolean;
    };
    const Case cases[] = {
        {"3", 3, 3, 3.0, "3", "-", true},
        {"-9223372036854775807", -9223372036854775807, 9223372036854775809u, -9223372036854775807.0,
         "-9223372036854775807", "-", true},
        {"9223372036854775808", -5, 9223372036854775808u, 9223372036854775808.0,
         "9223372036854775808", "-", true},
        {"-1", -1, 18446744073709551615u, -1.0, "-1", "-", true},
        {"2.9", -5, 2, 2.9, "2.9", "-", true},
        {"-0.50", -5, 0, -0.5, "-0.50", "-", true},
        {"1e3", -5, 1, 1000.0, "1e3", "-", true},
        {"1e400", -5, 1, -5.0, "1e400", "-", true},
        {"\"5\"", -5, 5, -5.0, "-", "5", true},
        {"false", -5, 5, -5.0, "-", "-", false},
        {"null", -5, 5, -5.0, "-", "-", true},
    };
    for (const Case& c : cases) {
        Parser parser;
        ASSERT_EQ(parser.parse(c.text), 0) << c.text;
        EXPECT_EQ(ValueMediator::asInteger(parser.root, -5), c.integer) << c.text;
        EXPECT_EQ(ValueMediator::asIntegerExt(parser.root, 5), c.unsignedInteger) << c.text;
        EXPECT_EQ(ValueMediator::asDouble(parser.root, -5), c.real) << c.text;
        EXPECT_STREQ(ValueMediator::asNumber(parser.root, "-"), c.number);
        EXPECT_STREQ(ValueMediator::asString(parser.root, "-"), c.string);
        EXPECT_EQ(ValueMediator::asBoolean(parser.root, true), c.boolean) << c.text;
    }
    EXPECT_EQ(ValueMediator::asInteger(nullptr, 9), 9);
}

TEST(GeneratorTest, writesCompactText) {
    Generator generator;
    ASSERT_TRUE(generator.init(false));
    generator.openObject();
    generator.addKeyValue("a", 1);
    generator.addKeyValue("b", std::numeric_limits<uint64_t>::max());
    generator.addKeyValue("c", "海/\"\n");
    generator.addKeyValue("d");
    generator.addKey("e");
    generator.openArray();
    generator.addValue(true);
    generator.addValue(int64_t{-5});
    generator.addValue(0.5);
    generator.addValue(std::string_view("xyz", 2));
    generator.closeArray();
    EXPECT_EQ(generator.closeObject(), GENERATOR_OK);
    EXPECT_EQ(textOf(generator), R"({"a":1,"b":18446744073709551615,"c":"海/\"\n","d":null,)"
                                 R"("e":[true,-5,0.5,"xy"]})");
    EXPECT_EQ(generator.addValue(1), GENERATOR_WRONG_STATE);
}

TEST(GeneratorTest, reportsWhatDoesNotFit) {
    Generator generator;
    EXPECT_EQ(generator.openObject(), GENERATOR_WRONG_STATE);
    EXPECT_EQ(generator.addKey(nullptr), GENERATOR_WRONG_STATE);
    ASSERT_TRUE(generator.init(false));
    EXPECT_EQ(generator.closeObject(), GENERATOR_WRONG_STATE);
    generator.openObject();
    EXPECT_EQ(generator.addKeyValue(nullptr, 1), GENERATOR_INVALID_ARGUMENT);
    EXPECT_EQ(generator.addValue(1), GENERATOR_WRONG_STATE);
    EXPECT_EQ(generator.addKeyValue("a", "\xC3("), GENERATOR_INVALID_ARGUMENT);
    EXPECT_EQ(generator.addValue(NAN), GENERATOR_INVALID_ARGUMENT);
    EXPECT_EQ(generator.addValue(2), GENERATOR_OK);
    generator.closeObject();
    EXPECT_EQ(textOf(generator), R"({"a":2})");

    ASSERT_TRUE(generator.init(false));
    int depth = 0;
    while (depth < 1000 && generator.openArray() == GENERATOR_OK) {
        ++depth;
    }
    EXPECT_EQ(depth, 127);
    EXPECT_EQ(generator.openArray(), GENERATOR_TOO_DEEP);
    EXPECT_EQ(generator.addValue(1), GENERATOR_OK);
}

TEST(JsonLoaderTest, readsSingleValuesByPath) {
    JsonLoader loader;
    ASSERT_TRUE(loader.set_json(R"({"a":{"b":3,"c":2.5,"d":"x","e":null},"l":[true,[false]]})"));
    const std::pair<const char*, std::optional<std::string>> cases[] = {
        {"a.b", "3"},     {"a.c", "2.500000"},  {"a.d", "x"},         {"a.e", std::nullopt},
        {"l[0]", "true"}, {"l[1][0]", "false"}, {"a.x", std::nullopt}};
    std::optional<std::string> text;
    for (const auto& [path, expected] : cases) {
        EXPECT_TRUE(loader.read_value(path, text)) << path;
        EXPECT_EQ(text, expected) << path;
    }
    for (const char* path :
         {"", "a", "l", "l[2]", "l[-1]", "l[0", "l[x]", "a[0]", "a.b.c", "[0]"}) {
        EXPECT_FALSE(loader.read_value(path, text)) << path;
    }
    EXPECT_FALSE(loader.set_json("{\"a\":"));
    EXPECT_FALSE(loader.set_json(std::string(100'000, '[')));
    EXPECT_FALSE(loader.read_value("a", text));
}

TEST(JsonWriterTest, buildsWhatThePathsNeed) {
    JsonWriter writer;
    EXPECT_EQ(writer.get_jsondata(), "");
    EXPECT_TRUE(writer.set_value_str("[0].a", "x"));
    EXPECT_EQ(writer.get_jsondata(), R"([{"a":"x"}])");
    EXPECT_TRUE(writer.set_value_num("list[2]", 7));
    EXPECT_TRUE(writer.set_value_bool("b.c", true));
    EXPECT_FALSE(writer.set_value_null("b.c.d"));
    EXPECT_FALSE(writer.set_value_null("list[99999999]"));
    EXPECT_EQ(writer.get_jsondata(), R"({"b":{"c":true},"list":[null,null,7]})");
}

}  // namespace
