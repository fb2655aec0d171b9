/*
 * Works out which of the three exceed kinds a character uses and lists the attributes and types it
 * reaches. Attribute and Type give one entry in one list, Multiple can fill both.
 */
#include "battle/actors/ExceedReach.h"

#include "battle/actors/Actor.h"

namespace Quest {

ExceedKind exceedKindOf(const Actor& user) {
    // Multiple wins over Type when both flags are set. Attribute is the fallback, also for a user
    // with neither flag.
    return user.usesExceedMultipleSkill ? ExceedKind::Multiple
           : user.usesExceedTypeSkill   ? ExceedKind::Type
                                        : ExceedKind::Attribute;
}

ExceedReach exceedReachOf(const Actor& user) {
    ExceedReach reach{.kind = exceedKindOf(user)};
    switch (reach.kind) {
    case ExceedKind::Attribute: reach.attributes = {user.attributeInForce()}; break;
    case ExceedKind::Type: reach.types = {user.exceedCharacterType}; break;
    case ExceedKind::Multiple:
        for (const int attribute : user.extraExceedTrademarks) {
            reach.attributes.push_back(static_cast<Attribute>(attribute));
        }
        for (const int type : user.extraExceedTypes) {
            reach.types.push_back(static_cast<CharacterType>(type));
        }
        break;
    }
    return reach;
}

}  // namespace Quest
