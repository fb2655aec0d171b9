/*
 * Fills texts that come from tables, either by printf-like conversions or by names in brackets.
 * One parser, readConversion(), serves both formatText(), which prints, and hasFormat(), which
 * only compares kinds, so the two agree on what is well formed. formatText() checks each
 * argument's type before printing, and print() then builds a fresh printf format from the parsed
 * parts, so the table's own text is never used as one. TextArgument holds views of strings, which
 * must live until the call returns.
 */
#include "framework/core/TextFormat.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include "framework/core/Log.h"

namespace {

constexpr int kLargestWidth = 64;

// The defaults print an argument plainly, which is why formatText() passes an empty Conversion for
// a misfit. A length of 0 goes with a kind of 0.
struct Conversion {
    std::string flags;
    int width = 0;
    int precision = -1;
    int argument = 0;  // counted from 1; 0 takes the next one
    char kind = 0;     // 'd', 'u', 'x', 'X', 'f', 's', '%'; 0 when it is malformed
    size_t length = 0;
};

bool isDigit(char c) {
    return c >= '0' && c <= '9';
}

// Moves past all the digits, even when the value stops growing at 1000; that bound keeps a long
// row of digits from overflowing the int. Without a digit it gives 0 and does not move.
int readNumber(std::string_view text, size_t& at) {
    int number = 0;
    while (at < text.size() && isDigit(text[at])) {
        number = std::min(number * 10 + (text[at++] - '0'), 1000);
    }
    return number;
}

// Reads the conversion at the text's start, which is a '%'.
Conversion readConversion(std::string_view text) {
    Conversion conversion;
    size_t at = 1;
    // The digits are read with a second position, as they name an argument only when a '$'
    // follows. "%2$s" takes argument 2; in "%02d" the position stays at 1, and the same digits are
    // read again as the flag '0' and the width 2.
    size_t afterNumber = at;
    if (const int number = readNumber(text, afterNumber);
        number > 0 && afterNumber < text.size() && text[afterNumber] == '$') {
        conversion.argument = number;
        at = afterNumber + 1;
    }
    while (at < text.size() && std::string_view("-+ #0").find(text[at]) != std::string_view::npos) {
        conversion.flags += text[at++];
    }
    conversion.width = std::min(readNumber(text, at), kLargestWidth);
    if (at < text.size() && text[at] == '.') {
        // A point without digits means a precision of 0, as in printf, while -1 stands for no
        // point at all.
        conversion.precision = readNumber(text, ++at);
    }
    // Length modifiers are skipped, since print() is given the one that suits the 64-bit value.
    while (at < text.size() && std::string_view("hljzt").find(text[at]) != std::string_view::npos) {
        ++at;
    }
    if (at < text.size()) {
        const char kind = text[at] == 'i' ? 'd' : text[at];
        if (std::string_view("duxXfs%").find(kind) != std::string_view::npos) {
            conversion.kind = kind;
            conversion.length = at + 1;
        }
    }
    return conversion;
}

// The indexes follow the order of types in TextArgument's variant: int64_t, double, string_view.
// Changing that order means changing this.
bool fits(char kind, const TextArgument& argument) {
    const size_t index = argument.value().index();
    return kind == 's' ? index == 2 : kind == 'f' ? index == 1 : index == 0;
}

template <class Value>
std::string print(const Conversion& conversion, const char* type, Value value) {
    std::string format = "%" + conversion.flags + std::to_string(conversion.width);
    // A width of 0 is left out, because printf would take the written 0 for a flag.
    if (conversion.width == 0) {
        format = "%" + conversion.flags;
    }
    if (conversion.precision >= 0) {
        format += "." + std::to_string(std::min(conversion.precision, kLargestWidth));
    }
    format += type;
    // Large enough for the longest result: the largest double has 309 digits before the point,
    // which with a sign, the point and 64 decimals makes 375 characters.
    char text[512];
    std::snprintf(text, sizeof(text), format.c_str(), value);
    return text;
}

// Does for %s what print() does for numbers, without needing text that ends in a zero byte.
// Precision and width count bytes: "%-5.2s" cuts "abc" to "ab" and adds three spaces behind it.
std::string padded(const Conversion& conversion, std::string_view text) {
    std::string result(conversion.precision >= 0 ? text.substr(0, conversion.precision) : text);
    if (const auto width = static_cast<size_t>(conversion.width); result.size() < width) {
        const bool isLeft = conversion.flags.find('-') != std::string::npos;
        result.insert(isLeft ? result.size() : 0, width - result.size(), ' ');
    }
    return result;
}

// Goes by the type that the argument holds and looks at the kind only among integers, so it can
// also show an argument that did not fit. A kind of 0 then prints as a signed decimal.
std::string show(const Conversion& conversion, const TextArgument& argument) {
    const auto& value = argument.value();
    if (const auto* text = std::get_if<std::string_view>(&value)) {
        return padded(conversion, *text);
    }
    if (const auto* real = std::get_if<double>(&value)) {
        return print(conversion, "f", *real);
    }
    const auto number = static_cast<long long>(std::get<int64_t>(value));
    switch (conversion.kind) {
    case 'u': return print(conversion, "llu", number);
    case 'x': return print(conversion, "llx", number);
    case 'X': return print(conversion, "llX", number);
    default: return print(conversion, "lld", number);
    }
}

void logMisfit(std::string_view format) {
    // The view need not end in a zero byte, so its length is passed along.
    logMessage(LogLevel::Warning, "formatText", "a conversion does not fit in \"%.*s\"",
               static_cast<int>(format.size()), format.data());
}

}  // namespace

std::string formatText(std::string_view format, std::initializer_list<TextArgument> arguments) {
    std::string result;
    size_t next = 0;
    for (size_t at = 0; at < format.size();) {
        if (format[at] != '%') {
            result += format[at++];
            continue;
        }
        const Conversion conversion = readConversion(format.substr(at));
        // Only the '%' is copied, and what follows it is read as ordinary text: "50%!" stays as it
        // is.
        if (conversion.kind == 0) {
            result += format[at++];
            continue;
        }
        at += conversion.length;
        if (conversion.kind == '%') {
            result += '%';
            continue;
        }
        // Numbered conversions leave the running count alone, so "%2$s %s" shows the second
        // argument and then the first.
        const size_t index = conversion.argument > 0 ? conversion.argument - 1 : next++;
        // With no argument to show, the conversion vanishes from the result.
        if (index >= arguments.size()) {
            logMisfit(format);
            continue;
        }
        const TextArgument& argument = arguments.begin()[index];
        if (fits(conversion.kind, argument)) {
            result += show(conversion, argument);
        } else {
            logMisfit(format);
            result += show(Conversion{}, argument);
        }
    }
    return result;
}

bool hasFormat(std::string_view format, std::string_view kinds) {
    std::vector<char> found;
    for (size_t at = 0; at < format.size(); ++at) {
        if (format[at] != '%') {
            continue;
        }
        const Conversion conversion = readConversion(format.substr(at));
        if (conversion.kind == 0) {
            return false;
        }
        // The loop's own ++at adds the last step.
        at += conversion.length - 1;
        if (conversion.kind == '%') {
            continue;
        }
        const size_t index = conversion.argument > 0 ? conversion.argument - 1 : found.size();
        if (index >= kinds.size()) {
            return false;
        }
        // Places that are skipped hold a zero byte until a later conversion fills them. "%2$s
        // %1$d" therefore matches "ds", but "%2$s" alone does not match "ss".
        found.resize(std::max(found.size(), index + 1));
        const char kind = conversion.kind;
        // All integer conversions count as 'd', since they take the same argument.
        found[index] = kind == 's' || kind == 'f' ? kind : 'd';
    }
    return std::string_view(found.data(), found.size()) == kinds;
}

std::string formatNamedValues(std::string_view format,
                              const std::map<std::string, std::string>& values) {
    std::string result;
    while (!format.empty()) {
        const size_t open = std::min(format.find('['), format.size());
        result += format.substr(0, open);
        format.remove_prefix(open);
        // The text now begins with '[' or is empty; when empty, no ']' is found and the branch for
        // unknown names ends the loop.
        const size_t close = format.find(']');
        const auto found = close == std::string_view::npos
                               ? values.end()
                               : values.find(std::string(format.substr(1, close - 1)));
        if (found != values.end()) {
            result += found->second;
            format.remove_prefix(close + 1);
        } else {
            // Only the bracket is passed over, so a name that begins later is still found: in
            // "[a[HOST]" the name "a[HOST" is unknown, but "[HOST]" is then replaced.
            result += format.substr(0, 1);
            format.remove_prefix(std::min<size_t>(1, format.size()));
        }
    }
    return result;
}
