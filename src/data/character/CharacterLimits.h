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
    bool allow(const CharacterDataDetail& character) const { return passes(m_tests, character); }
    // As the supporter of one of them.
    bool allowSupporter(const CharacterDataDetail& character) const {
        return passes(m_supporterTests, character);
    }

private:
    using Tests = std::vector<std::function<bool(const CharacterDataDetail& character)>>;

    static bool passes(const Tests& tests, const CharacterDataDetail& character);

    Tests m_tests;
    Tests m_supporterTests;
};
