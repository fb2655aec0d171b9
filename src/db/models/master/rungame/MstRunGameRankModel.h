/*
 * Reads the ranks from the master table: getRanks() loads them all without setting an order, and
 * getRankName() gives an empty string for an unknown id.
 */
#pragma once

#include "db/master/MstRunGameRank.h"
#include "db/models/Rows.h"

// The ranks of the run mini-game.
class MstRunGameRankModel : public masterdb9::MstRunGameRank {
public:
    using MstRunGameRank::MstRunGameRank;

    static std::vector<MstRunGameRankModel> getRanks() {
        return findRows<MstRunGameRankModel>().all();
    }
    static std::string getRankName(int64_t rankId) {
        return findRows<MstRunGameRank>(ServerId == rankId).first(&MstRunGameRank::name, "");
    }
};
