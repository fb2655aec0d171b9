#pragma once

#include <picojson.h>

#include <optional>
#include <string>

namespace lussetBase::Data {

// Reads single values of a JSON text as texts, by paths like "a.b[2].c".
class JsonLoader {
public:
    // False, with nothing to read, when the text is no JSON.
    bool set_json(const std::string& text);
    // False when the path leads nowhere or to an array or object. A null, and a member that is not
    // there, have no text.
    bool read_value(const std::string& path, std::optional<std::string>& text) const;

private:
    picojson::value m_root;
};

}  // namespace lussetBase::Data
