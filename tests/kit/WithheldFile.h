#pragma once

#include <set>
#include <string>

// As long as it lives, one of the packed files can't be found. Made after the resources.
class WithheldFile {
public:
    explicit WithheldFile(const std::string& name);
    ~WithheldFile();

    // All packed files that were looked for and found since the first of these was made.
    static std::set<std::string> found();
};
