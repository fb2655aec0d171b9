#pragma once

#include "db/master/MstCooperationMember.h"

// The characters that fight better together.
class MstCooperationMemberModel : public masterdb9::MstCooperationMember {
public:
    using MstCooperationMember::MstCooperationMember;

    static bool isCharacterNumRange(int members) { return members >= 2 && members <= 6; }
};
