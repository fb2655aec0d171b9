/*
 * Looks up one share message by its group and the difficulty of the run; both must match, and the
 * result is empty if no row has that pair.
 */
#pragma once

#include "db/master/MstRunGameShareMessage.h"
#include "db/models/Rows.h"

// What the player can tell others about a run.
class MstRunGameShareMessageModel : public masterdb9::MstRunGameShareMessage {
public:
    using MstRunGameShareMessage::MstRunGameShareMessage;

    static std::optional<MstRunGameShareMessageModel> loadShareMessageModel(
        int64_t shareMessageGroup, int difficulty) {
        return findRows<MstRunGameShareMessageModel>(ShareMessageGroup == shareMessageGroup &&
                                                     Difficulty == difficulty)
            .first();
    }
};
