#pragma once

#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserShipModel.h"
#include "net/http/MarkedCall.h"

// For all requests whose reply takeGifts() reads, and for others that may bring somebody new or a
// ship: if it is lost, they are fetched. "Others" are tables that the request changes besides.
template <class... Others>
void callServerForGifts(RZHttpAgent& agent, ServerCall call, ReplyReader read, AsyncCallback done) {
    callServerMarking<UserCharacterModel, UserCharacterDictionaryModel, UserShipModel, Others...>(
        agent, std::move(call), std::move(read), std::move(done));
}

// The same where the reply may refuse.
inline void callRefusableForGifts(RZHttpAgent& agent, ServerCall call, RefusalReader readRefusal,
                                  ReplyReader read, AsyncCallback done) {
    callRefusableMarking<UserCharacterModel, UserCharacterDictionaryModel, UserShipModel>(
        agent, std::move(call), std::move(readRefusal), std::move(read), std::move(done));
}
