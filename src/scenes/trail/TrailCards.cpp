/*
 * Builds the layer of cards over the trail map, either for what a grid gives or for the levels of
 * an enemy. Both ways make the base first, then fill m_cards and m_buttons with one entry per
 * index. A head speaks before the cards show, and announced effects follow one by one. A press
 * toggles an index in m_selected; when m_most are chosen, end() hands them to m_chosen and empties
 * it, which stops further presses. Levels that are only looked at skip the head and end by the
 * back key. EffectFilm covers the cards until a tap.
 */
#include "scenes/trail/TrailCards.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "data/trail/TrailGuides.h"
#include "db/master/MstTrailFavorite.h"
#include "db/models/MasterTable.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/trail/MstTrailCharacterLevelModel.h"
#include "db/models/master/trail/MstTrailCharacterSpeechModel.h"
#include "db/models/master/trail/MstTrailGridEventModel.h"
#include "db/models/master/trail/MstTrailStatueModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "scenes/map/QuestInformationLayer.h"
#include "scenes/trail/TrailHelp.h"
#include "sound/SoundManager.h"
#include "text/trail_map.h"
#include "text/worldmap.h"
#include "ui/animation/After.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/trail_map.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

namespace text = rzresource::trail_map;

namespace {

// Each id picks the first of two variants of its item type in describe(); another id of that type
// shows the second.
constexpr int64_t kCola = 1;
constexpr int64_t kSmallMeat = 1012;
constexpr int64_t kSmallPencil = 1007;

struct CardContent {
    std::string picture;
    std::string name;
    std::string description;
    bool isCounted = true;
    // -1 means that the card has no price; 0 is a price and is drawn.
    int price = -1;  // in food
};

// What the id stands for depends on the type: a table row, a character or a variant of an item. A
// row that isn't found, like a type not listed, gives an empty picture, by which createRewards()
// leaves the card out.
CardContent describe(const TrailReward& reward) {
    const int id = static_cast<int>(reward.id);
    const auto pick = [](bool isSmall, const auto& small, const auto& large) -> std::string {
        return isSmall ? small : large;
    };
    if (reward.type == "TrailStatue") {
        const auto statue = MstTrailStatueModel::getStatueDataById(id);
        return statue ? CardContent{formatText("trail_choice_item_statue_%02d_%d.png",
                                               static_cast<int>(statue->trailGridEventId),
                                               statue->rarity.value()),
                                    statue->name, statue->description}
                      : CardContent();
    }
    if (reward.type == "TrailFavorite") {
        const auto* const food = masterRow<masterdb8::MstTrailFavorite>(id);
        // The picture is numbered by the grid event whose favorite this food is, while name and
        // text come from the food's own row.
        const int owner = static_cast<int>(MstTrailGridEventModel::getEventIdByFavoriteId(id));
        return food ? CardContent{formatText("trail_choice_item_food_%02d.png", owner), food->name,
                                  food->description}
                    : CardContent();
    }
    if (reward.type == "TrailCharacterEvent") {
        const auto effect = TrailEffect::load(id);
        // This is the one reward without a quantity and with a price, so its card can show a food
        // cost but no count.
        return effect ? CardContent{formatText("trail_choice_item_event_%02d_%d.png",
                                               effect->characterEventId, effect->isFirst ? 1 : 2),
                                    effect->name, effect->description, false, effect->price}
                      : CardContent();
    }
    if (reward.type == "Character::Exp" || reward.type == "Character::PiratesSkillMaterial") {
        return {formatText("trail_choice_item_character_%d.png", id),
                MstCharacterModel::getCharacterName(id),
                pick(reward.type == "Character::Exp", text::ITEM_DESCRIPTION_EXP,
                     text::ITEM_DESCRIPTION_PIRATES_SKILL_MATERIAL)};
    }
    if (reward.type == "Item::ShipEnhance") {
        return {formatText("trail_choice_item_%s.png", id == kCola ? "coke" : "scoke"),
                pick(id == kCola, text::ITEM_NAME_COKE, text::ITEM_NAME_S_COKE),
                text::ITEM_DESCRIPTION_COKE};
    }
    if (reward.type == "Item::TrailTicket") {
        return {"trail_choice_item_trail_ticket.png", text::ITEM_NAME_TRAIL_TICKET,
                text::ITEM_DESCRIPTION_TRAIL_TICKET};
    }
    if (reward.type == "Item::StaminaRecoverMeat") {
        return {
            formatText("trail_choice_item_stamina_meat_%s.png",
                       id == kSmallMeat ? "small" : "large"),
            pick(id == kSmallMeat, text::ITEM_NAME_STAMINA_MEAT_S, text::ITEM_NAME_STAMINA_MEAT_L),
            text::ITEM_DESCRIPTION_STAMINA_MEAT};
    }
    if (reward.type == "Item::EffectPencil") {
        return {
            formatText("trail_choice_item_effect_pencil_%s.png", id == kSmallPencil ? "S" : "L"),
            pick(id == kSmallPencil, text::ITEM_NAME_EFFECT_PENCIL_S,
                 text::ITEM_NAME_EFFECT_PENCIL_L),
            text::ITEM_DESCRIPTION_EFFECT_PENCIL};
    }
    return reward.type == "Jewel" ? CardContent{"trail_choice_item_jewel.png",
                                                text::ITEM_NAME_JEWEL, text::ITEM_DESCRIPTION_JEWEL}
                                  : CardContent();
}

// Only a character's grid gets a name, words and a voice; the other heads have a film and at most
// a picture.
TrailHead::Content headOf(const TrailGrid& grid) {
    switch (grid.kind) {
    case TrailGrid::Food: return {.film = "trail_event_effect_food.ssd"};
    case TrailGrid::Quest:
        return {.film = "trail_event_effect_win.ssd",
                .picture = TrailHead::createPicture(grid.characterId)};
    case TrailGrid::Arena:
        return {.film = "trail_event_effect_win.ssd",
                .picture = engine::Sprite::create("trail_event_zurovezeraro_r2.png")};
    case TrailGrid::Character: {
        const int event = static_cast<int>(grid.id);
        // The friendship with this friend gives a level, and the level picks the speech, so words
        // and voice can change as the friendship grows.
        const auto speech = MstTrailCharacterSpeechModel::getSpeech(
            event, MstTrailCharacterLevelModel::getLevel(
                       event, TrailRun::getInstance().getFriendship(event)));
        return {.film = "trail_event_effect_chara.ssd",
                .picture = TrailHead::createPicture(grid.characterId),
                .name = MstCharacterModel::getCharacterName(grid.characterId),
                .words = speech.speech,
                .voice = speech.voiceFileName};
    }
    default: return {.film = "trail_event_effect_treasure.ssd"};
    }
}

// The last range around the level counts.
int difficultyOf(const TrailGrid& grid, int level) {
    // Both ends of a range are inclusive. With 1 to 10 giving 3 and 10 to 20 giving 5, level 10
    // matches twice and gets 5. A level outside the ranges gets 0.
    int difficulty = 0;
    const JsonTree ranges(grid.difficultiesJson);
    for (const yajl_val value : arrayItems(ranges)) {
        const ServerObject range(value);
        if (range.integer("min_quest_level") <= level &&
            level <= range.integer("max_quest_level")) {
            difficulty = static_cast<int>(range.integer("difficulty"));
        }
    }
    return difficulty;
}

// Places things by their distance from the card's top edge. food is what the player has in stock
// and foodIcon the number of its picture; both matter only for a card with a price.
void fillReward(engine::Sprite& card, const CardContent& content, const TrailReward& reward,
                int food, int foodIcon) {
    const engine::Size size = card.getContentSize();
    const float middle = size.width / 2;
    addPicture(card, content.picture, {middle, size.height - 45}, 1);
    RZSlideText* const name = RZSlideText::create(
        content.name, {.width = 90, .height = 13, .pattern = FontCodes::FONT_PATTERN_11});
    name->setLabelCenter();
    name->setPosition({middle - 45, size.height - 105});
    name->startInnerScheduler();
    card.addChild(name, 1);
    if (RZLabelAtlas* const count =
            content.isCounted
                ? addNumber(card, RZLabelAtlas::FONT_TYPE_NUMBER_16, {middle, size.height - 115}, 1)
                : nullptr) {
        count->setString("*" + std::to_string(reward.quantity));
    }
    const auto& look = rzlayout::trail_map::REWARD_SELECT_ITEM_DESCRIPTION;
    engine::Size box = look.getRect().size();
    // A card with a price gives up a quarter of its text box to make room for the cost: a height
    // of 60 becomes 45. The reduced height is also used for the position below, so the text still
    // starts 125 under the card's top.
    box.height -= content.price >= 0 ? box.height / 4 : 0;
    RZVerticalSlideText* const words = RZVerticalSlideText::create(
        content.description, box,
        {.pattern = FontCodes::FONT_PATTERN_10, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
    words->setPosition({middle - box.width / 2, size.height - 125 - box.height});
    words->startInnerScheduler();
    card.addChild(words, 1);
    if (content.price >= 0) {
        addPicture(card, "trail_choice_box_food_cost.png", {middle, size.height - 184}, 1);
        addPicture(card, formatText("trail_icon_food_%02d.png", foodIcon),
                   {middle - 14, size.height - 184}, 2);
        if (RZLabelAtlas* const price = addNumber(card, RZLabelAtlas::FONT_TYPE_NUMBER_16,
                                                  {middle + 20, size.height - 184}, 2)) {
            price->setString(std::to_string(content.price));
            // An exact stock, such as 3 for a price of 3, isn't red. The colour only informs;
            // canTake decides in createRewards() whether the button works.
            if (food < content.price) {
                price->setColor(RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_RED));
            }
        }
    }
}

}  // namespace

// ---- what both have ----

engine::Sprite* TrailCards::addBase() {
    // Has to run before the other steps, as open(), addCard() and both create methods work on
    // m_base.
    setTouchPriority(PRIORITY);
    m_base = addPicture(*this, "trail_popup_base.png", {160, 198}, 5);
    return m_base;
}

void TrailCards::open(const TrailHead::Content* head, std::function<void()> opened) {
    if (!head) {
        return;
    }
    m_base->setVisible(false);
    addChild(TrailHead::create(*head, [this, opened = std::move(opened)] {
        m_base->setVisible(true);
        opened();
    }));
}

engine::Sprite* TrailCards::addCard(const char* file, size_t index, size_t count) {
    const engine::Size base = m_base->getContentSize();
    engine::Sprite* const card = addPicture(*m_base, file, {base.width / 2, base.height / 2}, 1);
    // Three cards get the factors -1, 0 and 1, so the middle one lies on the base's centre. With
    // cards 90 wide the offsets are -93, 0 and 93. A single card would get -1 by that rule, so it
    // is set to 0.
    const float place = count == 1 ? 0 : static_cast<float>(index) - 1;
    card->setPositionX(base.width / 2 + (card->getContentSize().width + 3) * place);
    return card;
}

RZCommonButton* TrailCards::addButton(engine::Node& card, int index) {
    RZCommonButton* const button = RZCommonButton::createMediumButton(text::SELECT_BUTTON_STR);
    // The button knows its card only by the index, so m_cards and m_buttons must keep the order of
    // the grid's rewards or levels.
    button->setCallback([this, index] { press(index); });
    button->setTapGuardEnabled(false);
    button->setPosition({card.getContentSize().width / 2, button->getContentSize().height - 5});
    RZMenu* const menu = RZMenu::createWithItem(button);
    menu->setPosition({0, 0});
    // A smaller number is asked first, so the button gets the touch before this layer, which stops
    // touches at PRIORITY.
    menu->setTouchPriority(PRIORITY - 1);
    card.addChild(menu, 2);
    return button;
}

void TrailCards::press(int index) {
    if (!m_chosen) {
        return;
    }
    SoundManager::playTapSE();
    // A second press on a card takes it back. With m_most at 2, pressing cards 0, 0, 2 and 1
    // leaves 1, 2, 1 and 0 to choose, and end() gets 2 and 1, in the order of the presses.
    const auto selected = std::ranges::find(m_selected, index);
    const bool isNew = selected == m_selected.end();
    isNew ? m_selected.push_back(index) : static_cast<void>(m_selected.erase(selected));
    m_buttons[static_cast<size_t>(index)]->setEnabled(!isNew, true);
    if (m_left) {
        m_left->setString(std::to_string(m_most - m_selected.size()));
    }
    if (m_selected.size() == m_most) {
        end(m_selected);
    }
}

void TrailCards::end(std::vector<int> indices) {
    // m_chosen is emptied before the call, so it runs only once, even if the call leads back here
    // or the back key follows.
    if (const auto chosen = std::exchange(m_chosen, {})) {
        chosen(std::move(indices));
    }
}

engine::Point TrailCards::getCardPlace(int index) const {
    const size_t place = static_cast<size_t>(index);
    // A negative index turns into a huge number and fails the size check. Like an index past the
    // end or a reward without a card, it gives the fixed point.
    return place < m_cards.size() && m_cards[place] ? m_cards[place]->convertToWorldSpace({30, 140})
                                                    : engine::Point{160, 240};
}

void TrailCards::keyBackClicked() {
    // Else the screen says that the back key can't be used.
    if (m_canLeave) {
        BackKeyExecuteStatus::instance()->setIsDone(true);
        SoundManager::playTapSE();
        end({});
    }
}

// ---- rewards ----

TrailCards* TrailCards::createRewards(const TrailGrid& grid, const TrailChoice& choice,
                                      Chosen chosen) {
    auto* const cards = engine::make<TrailCards>();
    cards->addBase();
    cards->m_chosen = std::move(chosen);
    // choice.most must not be negative, since it becomes an unsigned count. At 0 no buttons are
    // made, and tellEffects() ends the layer by itself.
    cards->m_most = static_cast<size_t>(choice.most);
    const engine::Size base = cards->m_base->getContentSize();
    const TrailRun& run = TrailRun::getInstance();
    const bool isFriend = grid.kind == TrailGrid::Character;
    // For a friend the grid's id is also the number of the food stock and of its icon. For other
    // grids 0 stands in, which fillReward() uses only if a card has a price.
    const int owner = isFriend ? static_cast<int>(grid.id) : 0;
    if (isFriend) {
        engine::Sprite* const stock = addPicture(*cards->m_base, "trail_box_food_stock.png",
                                                 {base.width / 2 + 120, base.height / 2 + 140}, 2);
        addPicture(*stock, formatText("trail_icon_food_%02d.png", owner), {14, 8}, 0);
        if (RZLabelAtlas* const count = addNumber(*stock, RZLabelAtlas::FONT_TYPE_NUMBER_16,
                                                  {stock->getContentSize().width - 14, 8}, 0)) {
            count->setString(std::to_string(run.getFood(owner)));
        }
    }
    // A single choice needs no countdown, so m_left stays null and press() skips it.
    if (choice.most > 1) {
        const auto& look = rzlayout::trail_map::TRAIL_CHOICE_INFO_EVENT_SELECTABLE;
        engine::Sprite* const sign =
            addPicture(*cards->m_base, look.getFilename(), {base.width / 2, look.getPoint().y}, 3);
        cards->m_left =
            addNumber(*sign, RZLabelAtlas::FONT_TYPE_QUEST_TURN_MISSION_20_RED, {90, 20}, 0);
        if (cards->m_left) {
            cards->m_left->setString(std::to_string(choice.most));
        }
    }
    for (size_t i = 0; i < grid.rewards.size(); ++i) {
        const CardContent content = describe(grid.rewards[i]);
        if (content.picture.empty()) {
            // Empty places keep the later indices right: if reward 1 has no card, reward 2 is
            // still m_cards[2] and its button reports 2.
            cards->m_cards.push_back(nullptr);
            cards->m_buttons.push_back(nullptr);
            continue;
        }
        engine::Sprite* const card =
            cards->addCard("trail_choice_base_item.png", i, grid.rewards.size());
        fillReward(*card, content, grid.rewards[i], run.getFood(owner), owner);
        cards->m_cards.push_back(card);
        RZCommonButton* const button =
            choice.most > 0 ? cards->addButton(*card, static_cast<int>(i)) : nullptr;
        if (button) {
            // canTake needs an entry for each reward that has a card whenever something may be
            // chosen.
            button->setEnabled(choice.canTake[i]);
        }
        cards->m_buttons.push_back(button);
    }
    const TrailHead::Content head = headOf(grid);
    // The announcements are copied, as choice is only a reference and the head calls back later.
    cards->open(&head, [cards, effects = choice.announcements] { cards->tellEffects(effects); });
    return cards;
}

// With nothing to choose the player has only seen what he gets, or misses.
void TrailCards::tellEffects(std::vector<TrailChoice::Announcement> effects) {
    if (effects.empty()) {
        // m_most is 0 only for rewards of which none can be taken. Otherwise the layer stays and
        // waits for a press.
        if (m_most == 0) {
            constexpr float kPause = 0.5f;
            after(this, kPause, [this] { end({}); });
        }
        return;
    }
    // Taken by value, because erasing the first element would invalidate a reference to it. The
    // rest of the list travels in the callback, so two announcements give two films, one after the
    // other, and then an empty list.
    const TrailChoice::Announcement next = effects.front();
    effects.erase(effects.begin());
    announce(*this, next.effect, next.picture,
             [this, effects = std::move(effects)] { tellEffects(effects); });
}

// ---- levels ----

TrailCards* TrailCards::createLevels(RZNormalScene& screen, const TrailGrid& grid, bool canChoose,
                                     Chosen chosen) {
    auto* const cards = engine::make<TrailCards>();
    cards->addBase();
    cards->m_chosen = std::move(chosen);
    // m_most keeps its default of 1, so the first press on a level ends the choice.
    cards->m_canLeave = !canChoose;
    const engine::Size base = cards->m_base->getContentSize();
    const std::vector<int> levels = TrailRun::getInstance().getLevels(grid);
    for (size_t i = 0; i < levels.size(); ++i) {
        engine::Sprite* const card =
            cards->addCard("trail_choice_base_battle.png", i, levels.size());
        const engine::Size size = card->getContentSize();
        const float middle = size.width / 2;
        addPicture(*card, formatText("trail_choice_item_boss_%d.png", static_cast<int>(i) + 1),
                   {middle, size.height - 47}, 1);
        addPicture(*card, "trail_choice_label_Lv.png", {middle, size.height - 106}, 1);
        if (RZLabelAtlas* const number =
                addNumber(*card, RZLabelAtlas::FONT_TYPE_NUMBER_24_PURPLE_BIG,
                          {middle, size.height - 136}, 1)) {
            number->setString(std::to_string(levels[i]));
        }
        addPicture(*card, "trail_choice_box_battle_difficulty.png", {middle, size.height - 180}, 1);
        const int difficulty = difficultyOf(grid, levels[i]);
        const int color = QuestDataManager::getDifficultyColorCode(difficulty);
        RZLabelTTF* const stars = RZLabelTTF::createNormalFont(
            formatText(rzresource::worldmap::AREA_DIFFICULT_SINGLE.get(), difficulty),
            FontCodes::FONT_PATTERN_11);
        // The lowest byte of the code is the first part of the colour, and the casts cut off the
        // higher ones: 0x3366CC becomes 204, 102, 51.
        stars->setColor(engine::Color3{static_cast<uint8_t>(color),
                                       static_cast<uint8_t>(color >> 8),
                                       static_cast<uint8_t>(color >> 16)});
        stars->setPosition({middle, size.height - 180});
        card->addChild(stars, 2);
        cards->m_cards.push_back(card);
        RZCommonButton* const button = cards->addButton(*card, static_cast<int>(i));
        button->setEnabled(canChoose);
        cards->m_buttons.push_back(button);
    }
    const engine::Point side{base.width / 2 + 45, base.height / 2 + 140};
    if (!TrailGuides::getInstance().isInLesson) {
        if (grid.isGoal() && canChoose) {
            // The beaten level is read now and not at the tap, so the popup shows the state from
            // when the cards were made.
            addPictureButton(
                *cards->m_base, "trail_choice_btn_reward.png", side, 4,
                [&screen, beaten = TrailRun::getInstance().getBeatenLevel(grid)] {
                    SoundManager::playTapSE();
                    showBossRewards(screen, beaten);
                },
                PRIORITY - 1);
        }
        // grid is copied because the tap comes after this method has returned; screen is held by
        // reference and has to outlive the cards.
        const auto explain = [&screen, grid, cards] {
            SoundManager::playTapSE();
            auto* const details = QuestInformationLayer::create(
                screen, QuestDataManager::getQuestInfo(grid.areaId, grid.questId), [] {},
                TouchPriority::POPUP, TrailRun::getInstance().getLevel(grid, grid.shownLevel));
            // The details lie on the screen and not in this layer, so only a weak pointer is kept,
            // from which isCovered() learns whether they still run.
            cards->m_details = details;
            screen.popups().add(details);
        };
        addPictureButton(*cards->m_base, "trail_choice_btn_detail.png", side + engine::Point{72, 0},
                         4, explain, PRIORITY - 1);
    }
    // open() isn't called on this path, so the base is visible from the start and no effect is
    // announced. The picture button does the same as the back key, which m_canLeave allows here.
    if (!canChoose) {
        cards->addBlackLayer();
        addPictureButton(
            *cards->m_base, "common_title_back_button.png", {30, side.y}, 4,
            [cards] { cards->keyBackClicked(); }, PRIORITY - 1);
        return cards;
    }
    TrailHead::Content head{
        .film = grid.isGoal() ? "trail_event_effect_boss.ssd" : "trail_event_effect_battle.ssd",
        .picture = TrailHead::createPicture(grid.characterId),
        .name = grid.questName};
    TrailHead::letSpeak(head, grid.characterId);
    std::vector<TrailChoice::Announcement> effects;
    // Of the effects in force only the first HigherBoss is told, and only at the goal; the check
    // for an empty list keeps a second one out. 0 is the index of its first picture.
    for (const TrailEffect& effect : TrailRun::getInstance().getEffects()) {
        if (grid.isGoal() && effect.kind == TrailEffect::HigherBoss && effects.empty()) {
            effects.push_back({effect, 0});
        }
    }
    cards->open(&head, [cards, effects] { cards->tellEffects(effects); });
    return cards;
}

// ---- effects ----

namespace {

// Covers what is below until a tap, which counts after a moment.
class EffectFilm final : public RZTouchStopLayer {
public:
    // picture must be a valid index into both the pictures and the descriptions of the effect;
    // announce() checks that before it makes the film.
    bool init(const TrailEffect& effect, int picture, std::function<void()> done) {
        if (!RZTouchStopLayer::init()) {
            return false;
        }
        // One step before the cards' buttons at PRIORITY - 1, so that they can't be pressed while
        // the film lies over them.
        setTouchPriority(TrailCards::PRIORITY - 2);
        m_done = std::move(done);
        const auto index = static_cast<size_t>(picture);
        m_film = RZSSPlayer::create(
            "trail_event_effect_charaevent_pop.ssd", 1,
            {{"trail_event_effect_charaevent_scene_dummy.png", effect.pictures[index]}});
        if (m_film) {
            m_film->setPosition({160, 180});
            addChild(m_film, 1);
        }
        m_words = RZVerticalSlideText::create(
            effect.descriptions[index], engine::Size{240, 45},
            {.pattern = FontCodes::FONT_PATTERN_10, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        m_words->setAnchorPoint({0.5f, 0.5f});
        // Only a starting place: update() moves the words along with the film's text_pos part.
        m_words->setPosition({160, 110});
        m_words->startInnerScheduler();
        addChild(m_words, 3);
        addToast(effect);
        // Without it update() wouldn't run, m_seconds would stay 0 and no tap would count.
        scheduleUpdate();
        return true;
    }
    using RZTouchStopLayer::init;

    void update(float dt) override {
        m_seconds += dt;
        follow(m_film, "text_pos", *m_words);
        follow(m_toast, "icon", *m_icon);
        follow(m_toast, "text_pos", *m_name);
    }
    void ccTouchEnded(engine::Touch*) override { tap(); }
    void keyBackClicked() override {
        BackKeyExecuteStatus::instance()->setIsDone(true);
        tap();
    }

private:
    // A part's place is relative to its film, so the film's position is added: a film at 160, 180
    // with the part at 0, -70 puts the guest at 160, 110. Without the film or the part the guest
    // stays where it is.
    static void follow(const RZSSPlayer* film, const char* part, engine::Node& guest) {
        LTSSPlayer::PartState place;
        if (film && film->getPartState(place, part)) {
            guest.setPosition(film->getPosition() + engine::Point{place.x, place.y});
        }
    }
    void addToast(const TrailEffect& effect) {
        // The toast of a SpecialBonus sits 20 lower than the others. Icon and name are set
        // relative to it: at x 150 the icon's place is 70, and the name starts at 100 because its
        // anchor is its left edge.
        const engine::Point place{150, effect.kind == TrailEffect::SpecialBonus ? 300.f : 320.f};
        m_toast = RZSSPlayer::create("trail_event_effect_charaevent_toast.ssd", 1);
        if (m_toast) {
            m_toast->setPosition(place);
            addChild(m_toast, 1);
        }
        m_icon = addPicture(*this,
                            formatText("trail_icon_event_effect_%02d.png", effect.characterEventId),
                            place - engine::Point{80, 0}, 2);
        m_name = RZSlideText::create(formatText(text::ACTIVE_EVENT_STR.get(), effect.name),
                                     {.width = 120, .height = 12});
        m_name->setAnchorPoint({0, 0.5f});
        m_name->setPosition(place - engine::Point{50, 0});
        m_name->startInnerScheduler();
        addChild(m_name, 3);
    }
    void tap() {
        constexpr float kPause = 0.5f;
        if (m_seconds < kPause || !m_done) {
            return;
        }
        // Leaving the parent can drop the last reference to this object, so kept holds it until
        // the method returns. m_done is emptied first, which makes a further tap do nothing.
        const engine::Ref<EffectFilm> kept = this;
        const auto done = std::exchange(m_done, {});
        // The film leaves before done() runs, since done() may at once add the next film to the
        // same parent.
        removeFromParent();
        done();
    }

    std::function<void()> m_done;
    float m_seconds = 0;
    // Children.
    RZSSPlayer* m_film = nullptr;
    RZVerticalSlideText* m_words = nullptr;
    RZSSPlayer* m_toast = nullptr;
    engine::Node* m_icon = nullptr;
    RZSlideText* m_name = nullptr;
};

}  // namespace

void TrailCards::announce(engine::Node& parent, const TrailEffect& effect, int picture,
                          std::function<void()> done) {
    const auto index = static_cast<size_t>(picture);
    // Both lists must have the index, and a negative one becomes huge and fails too. An effect
    // with a single picture asked for picture 1 calls done at once, so a chain of announcements
    // goes on without a tap.
    if (index >= effect.pictures.size() || index >= effect.descriptions.size()) {
        done();
        return;
    }
    parent.addChild(engine::make<EffectFilm>(effect, picture, std::move(done)), 50);
}
