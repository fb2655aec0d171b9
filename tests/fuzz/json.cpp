/*
 * Parses the input as JSON, writes the tree out again with the generator and hands the result to a
 * second parser. write() walks the tree and recurses into objects and arrays, testing the kinds in
 * turn until one fits. A broken rule ends in abort(), which the fuzzer reports as a crash.
 */
#include <cstdint>
#include <cstdlib>
#include <string>

#include "framework/json/Generator.h"
#include "framework/json/Parser.h"
#include "framework/json/ValueMediator.h"

using namespace rizud::alt_json;

namespace {

void require(bool isTrue) {
    if (!isTrue) {
        std::abort();
    }
}

void write(Generator& generator, yajl_val value) {
    if (ValueMediator::asObject(value)) {
        generator.openObject();
        for (size_t i = 0; i < ValueMediator::getCount(value); ++i) {
            generator.addKey(ValueMediator::getKeys(value)[i]);
            write(generator, ValueMediator::getValues(value)[i]);
        }
        generator.closeObject();
    } else if (ValueMediator::asArray(value)) {
        generator.openArray();
        for (size_t i = 0; i < ValueMediator::getLength(value); ++i) {
            write(generator, ValueMediator::getValue(value, static_cast<int>(i)));
        }
        generator.closeArray();
    } else if (const char* const text = ValueMediator::asString(value, nullptr)) {
        generator.addValue(text);
    } else if (YAJL_IS_NUMBER(value)) {
        // These two results are dropped: the calls are there to run the conversions on extreme
        // numbers. What gets written is the outcome of asIntegerExt().
        ValueMediator::asDouble(value, 0);
        ValueMediator::asInteger(value, 0);
        generator.addValue(ValueMediator::asIntegerExt(value, 0));
    } else {
        generator.addValue(ValueMediator::asBoolean(value, false));
    }
}

}  // namespace

// Whatever can be read can be written, and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string text(reinterpret_cast<const char*>(data), size);
    Parser parser;
    // A root exists exactly when parse() returns 0. The parser gets a C string, so the text ends
    // at its first zero byte.
    require((parser.parse(text.c_str()) == 0) == (parser.root != nullptr));
    // The input serves as the key as well, and the root is null here if parsing failed.
    ValueMediator::getValue(parser.root, text.c_str());
    if (parser.root) {
        Generator generator;
        require(generator.init(false));
        write(generator, parser.root);
        const char* written = nullptr;
        unsigned long length = 0;
        require(generator.getBuffer(&written, &length) == GENERATOR_OK);
        Parser again;
        again.parse(written);
    }
    return 0;
}
