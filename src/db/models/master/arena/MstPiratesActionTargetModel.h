/*
 * Gives the text that describes a type of target, or an empty one for a type that has no row.
 */
#pragma once

#include "db/master/MstPiratesActionTarget.h"
#include "db/models/Rows.h"

// Whom characters attack in the arena.
class MstPiratesActionTargetModel : public masterdb2::MstPiratesActionTarget {
public:
    using MstPiratesActionTarget::MstPiratesActionTarget;

    static std::string getDescription(int64_t targetType) {
        return findRows<MstPiratesActionTarget>(TargetType == targetType)
            .first(&MstPiratesActionTarget::description, "");
    }
};
