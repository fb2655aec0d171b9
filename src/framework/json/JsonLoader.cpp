#include "framework/json/JsonLoader.h"

#include "framework/json/KeyPath.h"

namespace lussetBase::Data {

namespace {

// Six decimals, or none for a whole number.
std::string textOf(double number) {
    std::string text = std::to_string(number);
    const size_t point = text.find('.');
    if (text.find_first_not_of('0', point + 1) == std::string::npos) {
        text.resize(point);
    }
    return text;
}

}  // namespace

bool JsonLoader::set_json(const std::string& text) {
    const std::string error = picojson::parse(m_root, text);
    if (!error.empty()) {
        m_root = picojson::value();
    }
    return error.empty();
}

bool JsonLoader::read_value(const std::string& path, std::optional<std::string>& text) const {
    static const picojson::value kNull;
    text.reset();
    const std::vector<KeyStep> steps = split_keypath(path);
    const picojson::value* value = &m_root;
    for (const KeyStep& step : steps) {
        if (step.isIndex()) {
            if (!value->is<picojson::array>() || !value->contains(step.index)) {
                return false;
            }
            value = &value->get(step.index);
        } else {
            if (!value->is<picojson::object>()) {
                return false;
            }
            value = value->contains(step.name) ? &value->get(step.name) : &kNull;
        }
    }
    if (steps.empty() || value->is<picojson::array>() || value->is<picojson::object>()) {
        return false;
    }
    if (!value->is<picojson::null>()) {
        text = value->is<double>() ? textOf(value->get<double>()) : value->to_str();
    }
    return true;
}

}  // namespace lussetBase::Data
