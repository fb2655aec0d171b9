#pragma once

#include <functional>
#include <vector>

class CharacterDataDetail;

// Who may fight in a quest: some want characters of certain kinds only, or keep some out.
class CharacterLimits {
public:
    // Reads them once for all characters that are tested.
    explicit CharacterLimits(int questId);

    // As captain, member or helper.
    bool allow(const CharacterDataDetail& character) const;

private:
    using Test = std::function<bool(const CharacterDataDetail& character)>;

    std::vector<Test> m_tests;
};
