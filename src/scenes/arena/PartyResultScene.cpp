/*
 * Reports a fight of the grand party to the server and acts on the answer. If the match goes on,
 * the confirm scene follows; if it has ended, control runs through keepOrder, loadPictures and
 * show, each started by the one before, twice after waiting for an answer or a download. show
 * lines up timed steps that uncover the judgements fight by fight and then the verdict. m_match is
 * the shared state: the answer replaces it, and keepOrder rearranges it before anything is drawn.
 */
#include "scenes/arena/PartyResultScene.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "data/arena/GrandParty.h"
#include "data/deck/ArenaDecks.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "scenes/arena/MatchKind.h"
#include "scenes/arena/PartyCards.h"
#include "scenes/arena/PartyConfirmScene.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/zurovez_eraro_battle_result.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_battle_result;
using engine::Node;
using engine::Sprite;

namespace {

constexpr float kPartyCenter = 160;
constexpr size_t kFights = GrandPartyMatch::FIGHTS;

// At the right of the box with the name. Null without its digits.
RZLabelAtlas* addNumber(Node& box, int value, float y) {
    RZLabelAtlas* const number =
        RZLabelAtlas::create(std::to_string(value), RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW);
    if (number) {
        number->setAnchorPoint({1, 0.5f});
        number->setPosition({box.getContentSize().width - 12, y});
        box.addChild(number);
    }
    return number;
}

// Plays once.
void addPlayer(Node& parent, const std::string& file, const engine::Point& place, int order) {
    RZSSPlayer* const player = UtilityForLayout::safeCreateForSSPlayer(file);
    player->setLoop(1);
    player->setPosition(place);
    parent.addChild(player, order);
}

}  // namespace

void PartyResultScene::initAppearance() {
    setBackground("grand_party_result_battle_bg.png");
    startFade();
    report();
}

// The first function sends the request, the second takes the answer. The method is also handed to
// readNewsFirst as a callback, so it must stay fit to run more than once in the same scene.
void PartyResultScene::report() {
    askServer(
        this,
        [this](RZHttpAgent& agent, GrandPartyOutcome::Callback done) {
            GrandPartyOutcome::report(m_match, agent, std::move(done));
        },
        [this](ASYNC_RESULT result, GrandPartyOutcome outcome) {
            if (result == ASYNC_RESULT_SUCCESS) {
                m_outcome = std::move(outcome);
                // From here on the results, powers and order are those of the answer, not those
                // the scene was made with.
                m_match = m_outcome.match;
                // The cast gives both branches the type void, which keepOrder returns.
                m_outcome.hasMatchEnded
                    ? keepOrder()
                    : static_cast<void>(topScene(new PartyConfirmScene(m_match)));
            } else if (outcome.isMatchGone) {
                // The match can't be continued, so there is nothing to repeat; the player reads
                // the notice and is led to the home of the grand party.
                popups().showNotice(rzresource::common::UNEXPECTED_ERROR.get(), [this] {
                    topScene(MatchKind::of(FightType::GrandParty).createHome());
                });
            } else if (outcome.isUnreadable && m_isRepeated) {
                // Kept on, it would open the grand party for ever. Its home settles the match.
                GrandPartyMatch::clear();
                topScene(MatchKind::of(FightType::GrandParty).createHome());
            } else if (!readNewsFirst(*this, result, {this, &PartyResultScene::report})) {
                // Reached when readNewsFirst returns false and none of the cases above has
                // applied.
                goHome();
            }
        });
}

// The crews stay as they have fought. Whether that can be saved changes nothing here.
void PartyResultScene::keepOrder() {
    const std::vector<int> order = m_match.order;
    // A sorted order means that no crew has changed places, so there is nothing to write or save.
    if (std::ranges::is_sorted(order)) {
        loadPictures();
        return;
    }
    ArenaDecks& decks = ArenaDecks::getInstance();
    // All crews are copied out before the first is written back. With firstDeck 3 and the order 2,
    // 0, 1, deck 3 receives the crew of deck 5; written at once, it would overwrite the crew that
    // deck 4 has yet to receive from deck 3.
    std::vector<ArenaDeck> crews;
    for (const int crew : order) {
        crews.push_back(decks.get(ArenaKind::GrandParty, m_match.firstDeck + crew));
    }
    for (size_t i = 0; i < crews.size(); ++i) {
        decks.set(ArenaKind::GrandParty, m_match.firstDeck + i, crews[i]);
    }
    // The decks now lie in the order of the fights, so the match must say so too, or the same
    // change would be applied twice.
    m_match.order = {0, 1, 2};
    // The powers follow their crews: with the order 2, 0, 1 the powers 10, 20, 30 become 30, 10,
    // 20. addSide reads them by fight.
    std::vector<int> powers;
    for (const int crew : order) {
        powers.push_back(m_match.ownPowers[crew]);
    }
    m_match.ownPowers = powers;
    // The result of saving is ignored on purpose: the screen goes on after a failure as well, with
    // the decks as they were just set.
    askServer(
        this,
        [](RZHttpAgent& agent, AsyncCallback done) {
            ArenaDecks::getInstance().save(ArenaKind::GrandParty, agent, std::move(done));
        },
        [this](ASYNC_RESULT) { loadPictures(); });
}

// Gathers the pictures of both sides before show runs. It needs the decks in their final order, so
// it comes after keepOrder.
void PartyResultScene::loadPictures() {
    std::vector<int64_t> ids = PartyCards::getFirsts(m_match.rival);
    const PartyCard::Content own = PartyCards::describeOwn(m_match.firstDeck / kFights);
    // The rival's leader may stand in none of his crews.
    ids.insert(ids.end(), {own.leaderId, m_match.rival.leaderCharacterId});
    for (const PartyPlate::Content& crew : own.crews) {
        ids.push_back(crew.characterId);
    }
    // unique drops only equal neighbours, hence the sorting: 7, 0, 7 becomes 0, 7, 7, then 0, 7.
    // The 0 of an empty place goes last, as it has no picture to load.
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    std::erase(ids, 0);
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, ids, {this, &PartyResultScene::show});
}

// Judged by fights, not by power. Fights that weren't fought count for neither side, and an equal
// number of wins and losses is no victory.
bool PartyResultScene::hasWon() const {
    return m_match.count(GrandPartyMatch::WON) > m_match.count(GrandPartyMatch::LOST);
}

// ---- the screen ----

void PartyResultScene::show() {
    // By these waits the shake comes at frame 21, the judgements at 30, 60 and 90, the verdict at
    // 140, and the tap is awaited from 164. The first fight waits only 9 frames more because the
    // 21 of the slide are already part of its 30.
    constexpr int kSlide = 21;
    constexpr int kFramesOfFight = 30;
    constexpr int kRest = 50;
    constexpr int kPrompt = 24;
    Sprite* const title = UtilityForLayout::safeCreateForCCSprite("grand_party_result_title.png");
    title->setPosition({kPartyCenter, TITLE.getPoint().y});
    getBaseLayer()->addChild(title);
    // The rival must come first: addSide appends its judgements to m_judgements, so the rival's
    // take the places 0 to 2 and the player's 3 to 5. The steps below count on that.
    for (const bool isOwn : {false, true}) {
        UIAnimation::slidIn(addSide(isOwn), UIAnimation::kLocationLeft);
    }
    playMusic(hasWon());
    waitFrames(kSlide);
    shake();
    for (size_t fight = 0; fight < kFights; ++fight) {
        waitFrames(fight == 0 ? kFramesOfFight - kSlide : kFramesOfFight);
        // Uncovers the same fight on both sides at once. The judgements were created hidden by
        // addSide.
        m_steps.add({.begin = [this, fight] {
            m_judgements[fight]->setVisible(true);
            m_judgements[fight + kFights]->setVisible(true);
        }});
    }
    waitFrames(kRest);
    m_steps.add({.begin = [this] { showVerdict(); }});
    waitFrames(kPrompt);
    awaitTap([this] { topScene(MatchKind::of(FightType::GrandParty).createHome()); });
    begin();
}

// The wins before this match, which counts only once its verdict is there.
void PartyResultScene::addWins(Node& box, bool isOwn) {
    constexpr float kHeight = 28;
    RZLabelAtlas* const wins =
        addNumber(box, isOwn ? m_match.winsAtStart : m_match.rival.wins, kHeight);
    // Kept for celebrate, which raises the number. It stays null if the label couldn't be made.
    if (isOwn) {
        m_ownWins = wins;
    }
}

// Builds the plate of one side and hangs it into the base layer. Besides the returned node it
// leaves m_ownPlate, m_ownWins and the judgements behind for the later steps, so it has to run
// once for each side.
Node* PartyResultScene::addSide(bool isOwn) {
    constexpr float kLower = 37;
    constexpr engine::Point kStrip{183, 38};
    constexpr engine::Point kJudgements[]{{80, 38}, {182, 38}, {285, 38}};
    PartyCard::Content content =
        isOwn ? PartyCards::describeOwn(m_match.firstDeck / kFights)
              : PartyCards::describe(m_match.rival, m_match.eventId, m_match.winsAtStart, kFights);
    const std::vector<int>& powers = isOwn ? m_match.ownPowers : m_match.rivalPowers;
    const std::string side = isOwn ? "player" : "opponent";
    Node* const plate = engine::make<Node>();
    getBaseLayer()->addChild(plate);
    Sprite* const frame =
        UtilityForLayout::safeCreateForCCSprite("grand_party_result_frame_" + side + ".png");
    frame->setAnchorPoint({0.5f, 1});
    frame->setPosition({kPartyCenter, isOwn ? PLATE_BG_PLAYER_PVP.getPoint().y - kLower
                                            : PLATE_BG_OPPONENT_PVP.getPoint().y});
    plate->addChild(frame);
    if (isOwn) {
        m_ownPlate = frame;
    }
    const engine::Size size = frame->getContentSize();

    // A leader of 0 means none, and the side then goes without a figure, as it does when the
    // picture can't be created.
    const int leader = isOwn ? content.leaderId : m_match.rival.leaderCharacterId;
    if (Sprite* const figure =
            leader ? Sprite::create(UtilityForCharacter::getCharacterLiteSkillFilename(leader))
                   : nullptr) {
        figure->setAnchorPoint({0.5f, 1});
        figure->setPosition({size.width / 2 - 50, size.height - 6});
        frame->addChild(figure);
    }

    Sprite* const box =
        UtilityForLayout::safeCreateForCCSprite("grand_party_opponent_select_list_txt_frame.png");
    box->setAnchorPoint({0.5f, 1});
    box->setPosition({size.width - 88, size.height - 17});
    frame->addChild(box);
    RZSlideText* const name = RZSlideText::create(
        content.name,
        {.width = 107, .height = 20, .pattern = FontCodes::FONT_PATTERN_10, .isPlain = true});
    name->setPosition({8, 37});
    name->startInnerScheduler();
    box->addChild(name);
    addWins(*box, isOwn);
    // The power of a side is the sum over its fights: 10, 20 and 30 show as 60.
    addNumber(*box, std::accumulate(powers.begin(), powers.end(), 0), 13);

    Sprite* const strip = UtilityForLayout::safeCreateForCCSprite(
        isOwn ? "grand_party_result_thumbnail_bg_user.png"
              : "grand_party_result_thumbnail_bg_opponent.png");
    strip->setPosition(kStrip);
    frame->addChild(strip);
    for (size_t fight = 0; fight < kFights; ++fight) {
        PartyPlate::Content crew = content.crews[fight];
        // The powers come from the match instead of the description of the crew, and the crew is
        // shown openly now that the match is over.
        crew.power = powers[fight];
        crew.isSecret = false;
        PartyPlate* const each = PartyPlate::create(crew);
        each->setPosition({102 * static_cast<float>(fight) + 3, 7});
        strip->addChild(each);

        const int result = m_match.results[fight];
        // Results are told from the player's view, so the rival's side turns them round: WON gives
        // true == true for the player, a win, and true == false for the rival, a loss. NOT_FOUGHT
        // has to be tested first below, or it would pass for a win of the rival.
        const bool isWin = (result == GrandPartyMatch::WON) == isOwn;
        RZSSPlayer* const judgement = UtilityForLayout::safeCreateForSSPlayer(
            result == GrandPartyMatch::NOT_FOUGHT ? "zurovez_eraro_gp_result_logo_nogame_small.ssd"
            : isWin                               ? "zurovez_eraro_gp_result_logo_win_small.ssd"
                                                  : "zurovez_eraro_gp_result_logo_lose_small.ssd");
        judgement->setPosition(kJudgements[fight]);
        judgement->setVisible(false);
        frame->addChild(judgement, 2);
        m_judgements.push_back(judgement);
    }
    return plate;
}

void PartyResultScene::showVerdict() {
    constexpr float kPromptHeight = 23;
    constexpr engine::Point kLogo{170, 240};
    const std::string logo =
        std::string("zurovez_eraro_gp_result_logo_") + (hasWon() ? "win" : "lose");
    // The back of the logo goes below the plates, which have no order of their own, and the logo
    // above them.
    addPlayer(*getBaseLayer(), logo + "_back.ssd", kLogo, -1);
    addPlayer(*getBaseLayer(), logo + ".ssd", kLogo, 1);
    SoundManager::playSE("se_movie_don.ogg");
    if (hasWon()) {
        celebrate();
    }
    addPrompt(rzlayout::zurovez_eraro_battle_result::TOUCH.getFilename(), kPromptHeight);
}

void PartyResultScene::celebrate() {
    constexpr float kDuration = 0.3f;
    constexpr float kHeight = 24;
    constexpr float kAside = 22;
    // The jump has no offset, so the frame lands where it started. Figure, box and judgements are
    // its children and jump along.
    m_ownPlate->runAction(engine::JumpBy::create(kDuration, {}, kHeight, 1));
    addPlayer(*m_ownPlate, PLATE_RESULT_EFFECT_PVP_WIN.getFilename(),
              {m_ownPlate->getContentSize().width / 2, 0}, 0);
    if (m_ownWins) {
        // The new number has to be set before the arrow is placed. The label is anchored at its
        // right edge, so it grows to the left, as from 9 to 10, and the arrow stands 22 beyond its
        // new width.
        m_ownWins->setString(std::to_string(m_match.winsAtStart + 1));
        addPlayer(
            *m_ownWins->getParent(), PLATE_ARROW_RANK_UP.getFilename(),
            m_ownWins->getPosition() - engine::Point{m_ownWins->getContentSize().width + kAside, 0},
            0);
    }
}
