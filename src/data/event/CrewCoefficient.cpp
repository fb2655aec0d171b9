/*
 * Folds the boosts of the crew's five slots and of the helper's leader into one factor for points
 * and one for tickets. Empty slots and characters without a boost leave both as they are, starting
 * from 1.
 */
#include "data/event/CrewCoefficient.h"

#include "data/deck/Deck.h"
#include "data/social/FriendData.h"

CrewCoefficient getCrewCoefficient(EventCharacterBoosts::Event event, const Deck& crew,
                                   const FriendData* helper) {
    constexpr int kMembers = 5;
    constexpr double kHelperBonus = 1.1;
    CrewCoefficient product;
    const auto add = [&](const CharacterDataDetail& member, double bonus) {
        if (const auto* const boost = EventCharacterBoosts::find(event, member.characterId)) {
            // A friend's bonus raises only a coefficient above 1: 1.5 becomes 1.5 * 1.1 = 1.65,
            // while 1 stays 1.
            product.points *= boost->coefficient * (boost->coefficient > 1 ? bonus : 1);
            product.tickets *=
                boost->ticketCoefficient * (boost->ticketCoefficient > 1 ? bonus : 1);
        }
    };
    for (int slot = 0; slot < kMembers; ++slot) {
        if (const DeckCharacter& member = crew.getCharacterData(slot)) {
            add(*member, 1);
        }
    }
    if (helper && helper->leader) {
        add(*helper->leader, helper->isFriend() ? kHelperBonus : 1);
    }
    return product;
}
