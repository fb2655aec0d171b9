#pragma once

#include "db/master/MstPiratesNpcUser.h"
#include "db/models/Rows.h"

// The made-up players of the alliance arena event.
class MstPiratesNpcUserModel : public masterdb10::MstPiratesNpcUser {
public:
    using MstPiratesNpcUser::MstPiratesNpcUser;

    static std::string loadNpcUserName(int64_t userId) {
        return findRows<MstPiratesNpcUser>(ServerId == userId)
            .first(&MstPiratesNpcUser::nickname, "");
    }
};
