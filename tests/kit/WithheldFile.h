#pragma once

#include <functional>
#include <set>
#include <string>

// As long as it lives, one of the packed files can't be found, or some. Made after the resources.
class WithheldFile {
public:
    using IsMeant = std::function<bool(const std::string& name)>;

    explicit WithheldFile(const std::string& name);
    explicit WithheldFile(IsMeant isMeant);
    ~WithheldFile();

    // All packed files that were looked for and found since the first of these was made.
    static std::set<std::string> found();
};
