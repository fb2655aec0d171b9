/*
 * Builds the cards of a grand party, the rival's or the player's own, from leader, three crews,
 * total power and wins. The functions in PartyCards read a rival or the stored decks into a
 * PartyCard::Content, a callback hands that to the card, and build() turns it into nodes. The
 * callback isn't run before build(), so it may work out the content late or just return one that
 * is ready. A character id of 0 means nobody, and a total power of -1 means hidden.
 */
#include "scenes/arena/PartyCards.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "data/arena/CrewPower.h"
#include "data/arena/GrandParty.h"
#include "data/character/CharacterDataDetail.h"
#include "data/deck/ArenaDecks.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/arena/MstZurovezEraroGpConditionModel.h"
#include "engine/Sprite.h"
#include "scenes/arena/FighterCard.h"
#include "scenes/arena/Opponent.h"
#include "scenes/arena/OpponentsScene.h"
#include "scenes/arena/PartyConfirmScene.h"
#include "scenes/arena/PartyDetailScene.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/layout/zurovez_eraro_rival_confirm_scene.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Sprite;

namespace inConfirm = rzlayout::zurovez_eraro_rival_confirm_scene;
namespace inList = rzlayout::zurovez_eraro_rival_select_scene;

namespace {

// Distance between the left edges of two crew plates: starting at 8, the three stand at 8, 110 and
// 212.
constexpr float kStep = 102;

bool isLed(const std::vector<ArenaRivalMember>& crew, int leaderId) {
    return std::ranges::find(crew, leaderId, &ArenaRivalMember::characterId) != crew.end();
}

// The lowest pair of type and position wins, type first: (0, 2) comes before (1, 0). An empty crew
// gives 0.
int firstIn(const std::vector<ArenaRivalMember>& crew) {
    const auto first = std::ranges::min_element(crew, {}, [](const ArenaRivalMember& member) {
        return std::pair(member.type, member.position);
    });
    return first == crew.end() ? 0 : first->characterId;
}

// Large on the card: whoever leads one of the crews, or the first of the first one.
int figureOf(const GrandPartyMatch::Rival& rival) {
    // The leader counts only if he stands in one of the crews; otherwise the first crew decides,
    // and a rival without crews gives 0.
    const bool hasLeader = std::ranges::any_of(
        rival.decks, [&rival](const auto& crew) { return isLed(crew, rival.leaderCharacterId); });
    return hasLeader ? rival.leaderCharacterId : rival.decks.empty() ? 0 : firstIn(rival.decks[0]);
}

int ownFigure(size_t party) {
    const ArenaDecks& decks = ArenaDecks::getInstance();
    const DeckCharacter& leader = decks.getLeader(party);
    // getLeader() takes the number of the party, get() that of a deck, hence the multiplication.
    // With neither a leader nor a first member the result is 0.
    const DeckCharacter& shown =
        leader ? leader
               : decks.get(ArenaKind::GrandParty, party * ArenaDecks::DECKS_OF_PARTY).getFirst();
    return shown ? shown->characterId : 0;
}

}  // namespace

PartyCard* PartyCard::create(Describe describe, bool isInList) {
    return engine::make<PartyCard>(std::move(describe), isInList);
}

// The size is set before the content exists, so isInList comes as an argument here and again
// inside Content, where it picks frame and places. Both have to agree.
bool PartyCard::init(Describe describe, bool isInList) {
    constexpr engine::Size kInList{320, 108};
    if (!CrewPage::init()) {
        return false;
    }
    m_describe = std::move(describe);
    setContentSize(isInList ? kInList : inConfirm::N_OPPONENT_PLATE_ORIGIN.getRect().size());
    return true;
}

engine::Point PartyCard::toOwnPlace(const engine::Point& point) const {
    return convertToNodeSpace(point);
}

// Children are added from back to front, and what finish adds comes last. m_content is filled
// first because addLeader() and addCrews() read it too.
void PartyCard::build() {
    m_content = m_describe();
    const rzlayout::Layout& frame = m_content.isInList      ? inList::P_PLATE_GP_RIVAL_FRAME
                                    : m_content.isOpponents ? inConfirm::P_PLATE_GP_RIVAL
                                                            : inConfirm::P_PLATE_GP_MYSELF;
    addChild(UtilityForLayout::createSpriteFromRZLayout(frame));
    addLeader();
    addCrews();
    constexpr int kLines = 3;
    OpponentPlate* const plate = OpponentPlate::create(kLines);
    plate->setPosition(
        (m_content.isInList ? inList::P_PLATE_GP_INFO_3_BG : inConfirm::P_PLATE_GP_INFO_3_BG)
            .getPoint());
    m_content.power < 0 ? plate->addHiddenPower() : plate->addPower(m_content.power);
    plate->addWins(m_content.wins);
    plate->addName(m_content.name);
    addChild(plate);
    // Runs before the card's own area is entered, so the areas of added buttons come first in
    // m_areas and the one covering the whole card last. They overlap, so keep this order.
    if (m_content.finish) {
        m_content.finish(*this);
    }
    if (m_content.tap) {
        constexpr float kPushed = 1.05f;
        m_areas.push_back(
            {.rect = {{}, getContentSize()}, .tap = m_content.tap, .press = [this](bool isDown) {
                 if (isDown) {
                     UIAnimation::buttonPushActionWithScale(this, kPushed);
                 }
             }});
    }
}

void PartyCard::addLeader() {
    Node* const figure = FighterCard::createFigure(
        m_content.isInList ? FighterCard::inList() : FighterCard::beforeFight(),
        m_content.leaderId);
    if (figure) {
        if (m_content.isInList) {
            figure->setPosition(inList::N_GP_RIVAL_CHARACTER_IMAGE.getCenterPoint());
        }
        addChild(figure);
    }
}

void PartyCard::addCrews() {
    constexpr engine::Point kMiddle{47, 20};
    const engine::Point first{8, m_content.isInList ? 7.0f : 1.0f};
    for (int i = 0; i < std::ssize(m_content.crews); ++i) {
        PartyPlate* const plate = PartyPlate::create(m_content.crews[i]);
        const engine::Point place = first + engine::Point{kStep * static_cast<float>(i), 0};
        plate->setPosition(place);
        addChild(plate);
        const int result = m_content.results[i];
        if (result != GrandPartyMatch::NOT_FOUGHT) {
            // The opponent's card turns the player's results round: WON gives true != true there
            // and shows the lose mark, a lost fight gives false != true and shows the win mark.
            const bool isWin = (result == GrandPartyMatch::WON) != m_content.isOpponents;
            RZSSPlayer* const mark = UtilityForLayout::safeCreateForSSPlayer(
                isWin ? "zurovez_eraro_gp_result_logo_win_small.ssd"
                      : "zurovez_eraro_gp_result_logo_lose_small.ssd");
            mark->setPosition(place + kMiddle);
            addChild(mark);
        }
    }
}

Node* PartyCard::addButton(const std::string& picture, const engine::Point& place,
                           std::function<void()> tap) {
    constexpr float kPushed = 1.1f;
    Sprite* const button = UtilityForLayout::safeCreateForCCSprite(picture);
    button->setPosition(place);
    addChild(button);
    // The box is read after setPosition(), in the card's coordinates, and only once, so the area
    // keeps its size while the push action scales the button.
    m_areas.push_back(
        {.rect = button->getBoundingBox(), .tap = std::move(tap), .press = [button](bool isDown) {
             if (isDown) {
                 UIAnimation::buttonPushActionWithScale(button, kPushed);
             }
         }});
    return button;
}

// ---- what they show -----------------------------------------------------------------------------

std::vector<int64_t> PartyCards::getFirsts(const GrandPartyMatch::Rival& rival) {
    // The figure may also be first in his crew and then appears twice; whoever needs each id once
    // has to drop the doubles, as PartyConfirmScene::getPictures() does.
    std::vector<int64_t> ids{figureOf(rival)};
    for (const auto& crew : rival.decks) {
        ids.push_back(firstIn(crew));
    }
    std::erase(ids, 0);
    return ids;
}

std::vector<int64_t> PartyCards::getOwnFirsts() {
    const ArenaDecks& decks = ArenaDecks::getInstance();
    std::vector<int64_t> ids;
    for (size_t crew = 0; crew < decks.getCount(ArenaKind::GrandParty); ++crew) {
        const ArenaDeck& deck = decks.get(ArenaKind::GrandParty, crew);
        for (const DeckCharacter* const character : {&deck.getFirst(), &deck.getLeader()}) {
            if (*character) {
                ids.push_back((*character)->characterId);
            }
        }
    }
    return ids;
}

std::array<int, 3> PartyCards::getPowers(const GrandPartyMatch::Rival& rival) {
    std::array<int, 3> powers{};
    const ArenaRules rules = getArenaRules(ArenaKind::GrandParty);
    // Both bounds are needed: a rival with fewer than three crews keeps 0 for the missing ones,
    // and further crews are ignored.
    for (size_t i = 0; i < powers.size() && i < rival.decks.size(); ++i) {
        powers[i] = getPower(createMembers(rival.decks[i]), rules,
                             isLed(rival.decks[i], rival.leaderCharacterId));
    }
    return powers;
}

std::array<int, 3> PartyCards::getOwnPowers(size_t party) {
    std::array<int, 3> powers{};
    const ArenaRules rules = getArenaRules(ArenaKind::GrandParty);
    for (size_t i = 0; i < powers.size(); ++i) {
        // Party 1 has the decks 3, 4 and 5. The powers follow the stored decks, not the order of
        // fights.
        powers[i] = getCrewPower(ArenaDecks::getInstance().get(ArenaKind::GrandParty,
                                                               party * powers.size() + i),
                                 rules)
                        .withRules;
    }
    return powers;
}

PartyCard::Content PartyCards::describe(const GrandPartyMatch::Rival& rival, int64_t eventId,
                                        int ownWins, int fought) {
    constexpr ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_TYPE kCrews[]{
        ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK1, ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK2,
        ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK3};
    const auto known = MstZurovezEraroGpConditionModel::getRivalPublicInfoMap(eventId, ownWins);
    PartyCard::Content content{
        .isOpponents = true, .leaderId = figureOf(rival), .name = rival.name, .wins = rival.wins};
    const std::array<int, 3> powers = getPowers(rival);
    bool isAllKnown = true;
    for (int i = 0; i < std::ssize(powers) && i < std::ssize(rival.decks); ++i) {
        // A crew that has fought is known without asking the map. With fought at 1 and only the
        // second crew public, the first two are known, the third is secret and the total becomes
        // -1.
        const bool isKnown = i < fought || known.at(kCrews[i]);
        isAllKnown = isAllKnown && isKnown;
        content.crews[i] = {.isOpponents = true,
                            .characterId = firstIn(rival.decks[i]),
                            .power = powers[i],
                            .order = i,
                            .hasLeader = isLed(rival.decks[i], rival.leaderCharacterId),
                            .isSecret = !isKnown};
    }
    // With one crew hidden the total has to be hidden too, or subtracting the known powers would
    // reveal it.
    content.power = isAllKnown ? std::accumulate(powers.begin(), powers.end(), 0) : -1;
    return content;
}

// order[i] is the crew of the party that fights in place i, so it needs three different entries
// from 0 to 2. With {2, 0, 1} the first plate shows stored crew 2 with powers[2]. The total is the
// same for any order.
PartyCard::Content PartyCards::describeOwn(size_t party, const std::vector<int>& order) {
    PartyCard::Content content{
        .leaderId = ownFigure(party),
        .name = UserDataManager::getInstance().createUserData().getUserName(),
        .wins = GrandParty::getInstance().get().wins};
    const ArenaDecks& decks = ArenaDecks::getInstance();
    const std::array<int, 3> powers = getOwnPowers(party);
    for (int i = 0; i < std::ssize(powers); ++i) {
        const size_t crew = order[i];
        const ArenaDeck& deck = decks.get(ArenaKind::GrandParty, party * powers.size() + crew);
        const DeckCharacter& first = deck.getFirst();
        content.crews[i] = {.characterId = first ? first->characterId : 0,
                            .power = powers[crew],
                            .order = i,
                            .hasLeader = deck.getLeader() != nullptr};
    }
    content.power = std::accumulate(powers.begin(), powers.end(), 0);
    return content;
}

// The content is worked out at once and the callback hands out copies of it. rival and own are
// captured by value, but screen by reference, so the scene has to outlive its cards.
CrewPage* PartyCards::createChoice(OpponentsScene& screen, const GrandPartyMatch::Rival& rival) {
    const GrandParty::Standing& own = GrandParty::getInstance().get();
    PartyCard::Content content = describe(rival, own.eventId, own.wins);
    content.isInList = true;
    content.tap = [&screen, rival] { screen.open(new PartyConfirmScene(rival)); };
    content.finish = [&screen, rival, own](PartyCard& card) {
        constexpr engine::Point kInfo{20, 92};
        card.addButton("ZurovezEraro_top_btn_info.png", kInfo, [&screen, rival, own] {
            screen.open(new PartyDetailScene(
                {.eventId = own.eventId, .winsAtStart = own.wins, .rival = rival}));
        });
    };
    return PartyCard::create([content] { return content; }, true);
}

Node* PartyCards::createFooter(const OpponentChoices&) {
    // The choices aren't needed: the footer shows the active party as the decks have it, in stored
    // order.
    const auto crews =
        describeOwn(ArenaDecks::getInstance().getActive(ArenaKind::GrandParty)).crews;
    // The footer is wider than the screen.
    constexpr float kMargin = 15;
    Node* const footer = createPartyFooter({crews.begin(), crews.end()});
    footer->setPosition({-kMargin, 0});
    return footer;
}
