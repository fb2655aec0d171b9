#pragma once

#include <picojson.h>

#include <string>

namespace lussetBase::Data {

// Builds a JSON text from values set by paths like "a.b[2].c", in any order. A path that begins
// with a name makes an object, one that begins with an index an array; objects win when there are
// both.
class JsonWriter {
public:
    // False when the path is malformed or leads through a value that is no array or object.
    bool set_value_str(const std::string& path, const std::string& value);
    bool set_value_num(const std::string& path, int value);
    bool set_value_bool(const std::string& path, bool value);
    bool set_value_null(const std::string& path);

    // Empty as long as nothing is set.
    std::string get_jsondata() const;

private:
    bool set(const std::string& path, picojson::value value);

    picojson::value m_object;
    picojson::value m_array;
};

}  // namespace lussetBase::Data
