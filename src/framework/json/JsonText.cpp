#include "framework/json/JsonText.h"

#include <cstdlib>

#include "framework/json/Generator.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ValueMediator.h"

namespace rizud::alt_json {

namespace {

Scalar scalarOf(yajl_val value) {
    if (YAJL_IS_STRING(value)) {
        return YAJL_GET_STRING(value);
    }
    if (YAJL_IS_INTEGER(value)) {
        return YAJL_GET_INTEGER(value);
    }
    if (YAJL_IS_NUMBER(value)) {
        const std::string digits = YAJL_GET_NUMBER(value);
        const uint64_t number = std::strtoull(digits.c_str(), nullptr, 10);
        return std::to_string(number) == digits ? Scalar(number) : Scalar(YAJL_GET_DOUBLE(value));
    }
    return YAJL_IS_TRUE(value) ? true : YAJL_IS_FALSE(value) ? Scalar(false) : Scalar();
}

std::string textOf(Generator& generator) {
    const char* text = "";
    unsigned long length = 0;
    generator.getBuffer(&text, &length);
    return {text, length};
}

}  // namespace

void writeTree(Generator& generator, yajl_val value) {
    if (YAJL_IS_OBJECT(value)) {
        generator.openObject();
        for (const auto& [name, member] : objectMembers(value)) {
            generator.addKey(name);
            writeTree(generator, member);
        }
        generator.closeObject();
    } else if (YAJL_IS_ARRAY(value)) {
        generator.openArray();
        for (const yajl_val element : arrayItems(value)) {
            writeTree(generator, element);
        }
        generator.closeArray();
    } else {
        generator.addValue(scalarOf(value));
    }
}

std::string jsonText(yajl_val value) {
    Generator generator;
    generator.init(false);
    writeTree(generator, value);
    return textOf(generator);
}

static std::string scalarText(const Scalar& value) {
    Generator generator;
    return generator.init(false) && generator.addValue(value) == GENERATOR_OK ? textOf(generator)
                                                                              : "null";
}

JsonMember::JsonMember(const char* name, const Scalar& value)
    : JsonMember(json(name, scalarText(value))) {}

JsonMember JsonMember::json(const char* name, const std::string& text) {
    JsonMember member;
    member.text = scalarText(name) + ":" + text;
    return member;
}

std::string jsonObject(const std::vector<JsonMember>& members) {
    std::string text = "{";
    for (const JsonMember& member : members) {
        text += (text.size() > 1 ? "," : "") + member.text;
    }
    return text + "}";
}

std::string jsonObject(std::initializer_list<JsonMember> members) {
    return jsonObject(std::vector<JsonMember>(members));
}

std::string jsonArray(const std::vector<std::string>& elements) {
    std::string text = "[";
    for (const std::string& element : elements) {
        text += (text.size() > 1 ? "," : "") + element;
    }
    return text + "]";
}

std::vector<int64_t> readIds(const std::string& json) {
    const JsonTree tree(json);
    return readIds(tree);
}

std::vector<int64_t> readIds(yajl_val array) {
    std::vector<int64_t> ids;
    for (const yajl_val element : arrayItems(array)) {
        if (YAJL_IS_INTEGER(element)) {
            ids.push_back(YAJL_GET_INTEGER(element));
        }
    }
    return ids;
}

std::vector<std::string> readTexts(const std::string& json) {
    const JsonTree tree(json);
    return readTexts(tree);
}

std::vector<std::string> readTexts(yajl_val array) {
    std::vector<std::string> texts;
    for (const yajl_val element : arrayItems(array)) {
        if (YAJL_IS_STRING(element)) {
            texts.emplace_back(YAJL_GET_STRING(element));
        }
    }
    return texts;
}

}  // namespace rizud::alt_json
