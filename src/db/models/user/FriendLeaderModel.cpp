/*
 * Looks up the one character row that a friend shows or lends for a given purpose. Both general
 * lookups share the query of leaders(), so the existence check and the fetch agree on what
 * matches.
 */
#include "db/models/user/FriendLeaderModel.h"

#include "litesql/DataSource.h"

static litesql::DataSource<FriendLeaderModel> leaders(int64_t friendId, bool mainDeck,
                                                      bool mapGameDeck, int position) {
    using F = FriendLeaderModel;
    litesql::Expr condition = F::FriendId == friendId && F::MainDeck == mainDeck &&
                              F::MapGameDeck == mapGameDeck && F::VinclaBattleDeck == false;
    // The position counts for board-game helpers alone. With mapGameDeck false it is ignored, so
    // asking for position 3 finds the same row as position 0.
    if (mapGameDeck) {
        condition = std::move(condition) && F::DeckPosition == position;
    }
    return litesql::select<F>(std::move(condition));
}

FriendLeaderModel FriendLeaderModel::getFriendLeaderModel(int64_t friendId, bool mainDeck,
                                                          bool mapGameDeck, int position) {
    return leaders(friendId, mainDeck, mapGameDeck, position).one();
}

bool FriendLeaderModel::hasFriendLeaderModel(int64_t friendId, bool mainDeck, bool mapGameDeck,
                                             int position) {
    return leaders(friendId, mainDeck, mapGameDeck, position).isExist();
}

// Matches by the raid flag and position without looking at the other two deck flags, which
// leaders() can't do because it excludes raid rows.
FriendLeaderModel FriendLeaderModel::getFriendVinclaLeaderModel(int64_t friendId, int position) {
    return litesql::select<FriendLeaderModel>(FriendId == friendId && VinclaBattleDeck == true &&
                                              DeckPosition == position)
        .one();
}
