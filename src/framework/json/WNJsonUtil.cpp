#include "framework/json/WNJsonUtil.h"

#include "framework/json/Generator.h"
#include "framework/json/JsonTree.h"

namespace lussetApp::util::WNJsonUtil {

namespace {

using rizud::alt_json::Generator;

WNJsonValue convert(yajl_val source);

WNJsonValue::Object convertMembers(yajl_val source) {
    WNJsonValue::Object members;
    for (const auto& [name, member] : objectMembers(source)) {
        members[name] = convert(member);
    }
    return members;
}

WNJsonValue::Array convertElements(yajl_val source) {
    WNJsonValue::Array elements;
    for (const yajl_val element : arrayItems(source)) {
        elements.push_back(convert(element));
    }
    return elements;
}

WNJsonValue convert(yajl_val source) {
    WNJsonValue value;
    switch (source->type) {
    case yajl_t_string: value.setString(YAJL_GET_STRING(source)); break;
    case yajl_t_number:
        if (YAJL_IS_INTEGER(source)) {
            value.setInteger(YAJL_GET_INTEGER(source));
        } else {
            value.setDouble(YAJL_GET_DOUBLE(source));
        }
        break;
    case yajl_t_true: value.setBoolean(true); break;
    case yajl_t_false: value.setBoolean(false); break;
    case yajl_t_object: value.setObject(convertMembers(source)); break;
    case yajl_t_array: value.setArray(convertElements(source)); break;
    default: value.setNull(); break;
    }
    return value;
}

// Writes the value behind its key, if it has one.
void write(Generator& generator, const char* key, const WNJsonValue& value) {
    const auto writeScalar = [&](const rizud::alt_json::Scalar& scalar) {
        key ? generator.addKeyValue(key, scalar) : generator.addValue(scalar);
    };
    const auto writeKey = [&] {
        if (key) {
            generator.addKey(key);
        }
    };
    if (value.isString()) {
        writeScalar(value.getString());
    } else if (value.isInteger()) {
        writeScalar(value.getInteger());
    } else if (value.isDouble()) {
        writeScalar(value.getDouble());
    } else if (value.isBoolean()) {
        writeScalar(value.getBoolean());
    } else if (value.isNull()) {
        writeScalar({});
    } else if (value.isObject()) {
        writeKey();
        generator.openObject();
        for (const auto& [name, member] : value.getObject()) {
            write(generator, name.c_str(), member);
        }
        generator.closeObject();
    } else if (value.isArray()) {
        writeKey();
        generator.openArray();
        for (const WNJsonValue& element : value.getArray()) {
            write(generator, nullptr, element);
        }
        generator.closeArray();
    }
}

}  // namespace

std::string WNJsonValue::serialize() const {
    Generator generator;
    const char* text = nullptr;
    unsigned long length = 0;
    if ((!isObject() && !isArray()) || !generator.init(false)) {
        return {};
    }
    write(generator, nullptr, *this);
    generator.getBuffer(&text, &length);
    return text ? std::string(text, length) : std::string();
}

bool jsonToWNJsonValue(WNJsonValue& value, const char* text) {
    value.initValue();
    const JsonTree tree(text ? text : "");
    return YAJL_IS_OBJECT(tree) && yajlToWNJsonValue(value, tree);
}

bool yajlToWNJsonValue(WNJsonValue& value, yajl_val source) {
    value.initValue();
    if (!YAJL_IS_OBJECT(source) && !YAJL_IS_ARRAY(source)) {
        return false;
    }
    value = convert(source);
    return true;
}

}  // namespace lussetApp::util::WNJsonUtil
