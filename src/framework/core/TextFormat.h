#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <variant>

// One argument of formatText.
class TextArgument {
public:
    TextArgument(std::integral auto value) : m_value(static_cast<int64_t>(value)) {}
    TextArgument(std::floating_point auto value) : m_value(static_cast<double>(value)) {}
    TextArgument(const char* text) : m_value(std::string_view(text ? text : "")) {}
    TextArgument(const std::string& text) : m_value(std::string_view(text)) {}
    TextArgument(std::string_view text) : m_value(text) {}

    const std::variant<int64_t, double, std::string_view>& value() const { return m_value; }

private:
    std::variant<int64_t, double, std::string_view> m_value;
};

// Fills the printf conversions of a text from a table ("%d", "%02d", "%s", "%.1f", "%%"; a "%1$s"
// names its argument). A conversion that does not fit its argument is logged, and the argument is
// shown plainly: a table's mistake never reaches printf.
std::string formatText(std::string_view format, std::initializer_list<TextArgument> arguments);

template <class... Arguments>
std::string formatText(std::string_view format, const Arguments&... arguments) {
    return formatText(format, {TextArgument(arguments)...});
}

// Whether the conversions are well formed and ask for arguments of these kinds, in order: 'd', 'f'
// or 's' for each.
bool hasFormat(std::string_view format, std::string_view kinds);

// Puts values in the place of their names in square brackets, as in "[HOST]/help"; names are made
// of letters, digits and underscores. Unknown ones stay, and values are not looked through again.
std::string formatNamedValues(std::string_view format,
                              const std::map<std::string, std::string>& values);
