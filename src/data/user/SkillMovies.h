#pragma once

#include <vector>

// Which skills have shown their movie today, for players who want each one at most once a day. The
// lists are read at start and emptied when the day changes.
class SkillMovies {
public:
    void loadDisableMovieSkillId();
    void clearDisableMovieSkillId();
    bool isDisableMovieSkillId(int skillId) const;
    void addDisableMovieSkillId(int skillId);

    void loadDisableMovieActionSkillSkillId();
    void clearDisableMovieActionSkillSkillId();
    bool isDisableMovieActionSkillSkillId(int skillId) const;
    void addDisableMovieActionSkillSkillId(int skillId);

protected:
    void forget();

private:
    std::vector<int> m_skillIds;
    std::vector<int> m_actionSkillIds;
};
