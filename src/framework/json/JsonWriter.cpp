#include "framework/json/JsonWriter.h"

#include "framework/json/KeyPath.h"

namespace lussetBase::Data {

namespace {

// An empty value of the kind that the next step leads into; null after the last step.
picojson::value emptyFor(const KeyStep* next) {
    return !next             ? picojson::value()
           : next->isIndex() ? picojson::value(picojson::array())
                             : picojson::value(picojson::object());
}

// The place one step below the value, made when it isn't there; null when the value is of another
// kind.
picojson::value* enter(picojson::value& value, const KeyStep& step, const KeyStep* next) {
    if (step.isIndex()) {
        if (value.is<picojson::null>()) {
            value = picojson::value(picojson::array());
        }
        if (!value.is<picojson::array>()) {
            return nullptr;
        }
        auto& elements = value.get<picojson::array>();
        elements.resize(std::max(elements.size(), static_cast<size_t>(step.index) + 1),
                        emptyFor(next));
        return &elements[step.index];
    }
    if (value.is<picojson::null>()) {
        value = picojson::value(picojson::object());
    }
    return value.is<picojson::object>() ? &value.get<picojson::object>()[step.name] : nullptr;
}

}  // namespace

bool JsonWriter::set(const std::string& path, picojson::value value) {
    const std::vector<KeyStep> steps = split_keypath(path);
    if (steps.empty()) {
        return false;
    }
    picojson::value* place = steps.front().isIndex() ? &m_array : &m_object;
    for (size_t i = 0; i < steps.size(); ++i) {
        place = enter(*place, steps[i], i + 1 < steps.size() ? &steps[i + 1] : nullptr);
        if (!place) {
            return false;
        }
    }
    *place = std::move(value);
    return true;
}

bool JsonWriter::set_value_str(const std::string& path, const std::string& value) {
    return set(path, picojson::value(value));
}

bool JsonWriter::set_value_num(const std::string& path, int value) {
    return set(path, picojson::value(static_cast<double>(value)));
}

bool JsonWriter::set_value_bool(const std::string& path, bool value) {
    return set(path, picojson::value(value));
}

bool JsonWriter::set_value_null(const std::string& path) {
    return set(path, picojson::value());
}

std::string JsonWriter::get_jsondata() const {
    const picojson::value& root = m_object.is<picojson::null>() ? m_array : m_object;
    return root.is<picojson::null>() ? std::string() : root.serialize();
}

}  // namespace lussetBase::Data
