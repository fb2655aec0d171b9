#pragma once

#include <map>
#include <string>
#include <string_view>

// The values of a property list, by their keys.
class ParticleFile {
public:
    explicit ParticleFile(std::string_view text);

    // 0 and empty for what the file lacks.
    float number(const std::string& key) const;
    std::string text(const std::string& key) const;
    // What is packed into the list itself; empty without it.
    std::string data(const std::string& key) const;

private:
    std::map<std::string, std::string> m_values;
};
