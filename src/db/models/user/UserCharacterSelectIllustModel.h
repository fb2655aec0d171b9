#pragma once

#include <cstdint>
#include <vector>

// Which of its illustrations an owned character shows.
class UserCharacterSelectIllustModel {
public:
    struct SelectIllustResult {
        int index = 0;  // among the given ones
        int count = 0;
        int64_t illustId = -1;
    };

    // -1 when none was chosen yet.
    static int64_t getUserCharacterSelectIllust(uint64_t serverId);
    static void setUserCharacterSelectIllust(uint64_t serverId, int64_t illustId);
    // Chooses the first one, unless there is a choice.
    static void firstSaveSelectCharacterIllust(uint64_t serverId,
                                               const std::vector<int64_t>& illustIds);
    // Goes on to the next one, and from the last to the first.
    static SelectIllustResult autoSelectNextCharacterIllust(uint64_t serverId,
                                                            const std::vector<int64_t>& illustIds);
    // The place of the chosen one; -1 when it is not among them.
    static int getSelectIllustIndex(uint64_t serverId, const std::vector<int64_t>& illustIds);
};
