/*
 * Turns a quest's data into the scrolled content of a page and a list of the icons on it that
 * react to taps. Each public builder reads the rows for the quest's id, fills one InfoColumn from
 * top to bottom and ends with build(), whose node becomes page.content. The helpers that make
 * tappable icons add them to page.icons at the same time, so that list and picture agree. No state
 * is kept between calls: the chosen boss and the open trail levels come in as arguments, and a
 * change to them needs a new page.
 */
#include "scenes/map/QuestInformationPages.h"

#include <algorithm>
#include <charconv>
#include <sstream>

#include "battle/data/StatePictures.h"
#include "battle/signs/StatePicture.h"
#include "data/character/CharacterDataManager.h"
#include "data/character/VersusForms.h"
#include "data/quest/QuestDataManager.h"
#include "data/quest/QuestInfo.h"
#include "db/master/MstLimitBreakItem.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/coop/MstCoopQuestModel.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/quest/MstQuestGimmickInformationModel.h"
#include "db/models/master/quest/MstQuestInformationModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserQuestModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "scenes/quest/QuestKind.h"
#include "text/areamap.h"
#include "ui/character/CharacterTags.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/area_map.h"
#include "ui/layout/attention_badge.h"
#include "ui/layout/tobble_errand.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::area_map;
using engine::Node;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
using Information = MstQuestInformationModel;
using Guide = MstQuestGimmickInformationModel;
using Icons = std::vector<InformationPage::Icon>;
namespace text = rzresource::areamap;

namespace {

constexpr float kWidth = 250;

// ---- icons ----

// Some characters are a secret until the player has seen them.
enum DisplayType { SURE = 1, RARE = 2, SECRET = 3 };

// Gives the picture that stands for a character whose identity is hidden and tells no more than
// his attribute. Other values than 1 to 5 give null, which the caller has to handle.
const rzlayout::Layout* shadowOf(int attribute) {
    switch (attribute) {
    case 1: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_STRENGTH;
    case 2: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_TECHNIQUE;
    case 3: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_AGILITY;
    case 4: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_SPLIT;
    case 5: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_INTELIGENCE;
    default: return nullptr;
    }
}

void addLabel(Node* icon, int displayType) {
    const rzlayout::Layout* labels[] = {nullptr, &QUEST_INFO_LABEL_DEFINITELY,
                                        &QUEST_INFO_LABEL_RARE, &QUEST_INFO_LABEL_SECRET};
    // The type is the index into the table, so the check keeps 0 and unknown types away from it.
    // The secret label has a place of its own, the other two share one.
    if (displayType >= SURE && displayType <= SECRET) {
        Node* label = safeCreateForCCSprite(labels[displayType]->getFilename());
        UtilityForKorvel::addChildAt(
            icon, label, displayType == SECRET ? engine::Point{46, 49} : engine::Point{28, 3});
    }
}

bool isSecret(int64_t characterId, int displayType) {
    // Once the character is in the player's dictionary his icon is shown openly, though addLabel
    // still marks him as secret.
    return displayType == SECRET &&
           !UserCharacterDictionaryModel::IsExistsByCharacterId(characterId);
}

Node* createCharacterIcon(int64_t id, int displayType = 0) {
    const auto characterId = static_cast<int>(id);
    const auto character = MstCharacterModel::createModel(characterId);
    const bool isHidden = isSecret(id, displayType);
    // A hidden character gets the shadow of his attribute. If his row or a shadow for the
    // attribute is lacking, he gets an empty sprite rather than his real icon, which would give
    // him away.
    const rzlayout::Layout* shadow =
        isHidden && character ? shadowOf(character->attributeId) : nullptr;
    Node* icon =
        shadow ? safeCreateForCCSprite(shadow->getFilename())
        : isHidden
            ? Sprite::create()
            : static_cast<Node*>(UtilityForCharacter::createNormalCharacterIconSprite(characterId));
    // addLabel and the callers need a node to work on, so an icon that couldn't be made is
    // replaced by an empty sprite.
    if (!icon) {
        icon = Sprite::create();
    }
    addLabel(icon, displayType);
    return icon;
}

// Finds the picture for a reward that isn't a character. The kinds in the switch have fixed
// pictures; the others are looked up in the item table, and an id without a row gives an empty
// name.
std::string fileOf(const Information::Content& item) {
    using Item = masterdb8::MstLimitBreakItem;
    constexpr int64_t kLuckDrop = 12011;
    switch (item.type) {
    case Information::ITEM_TYPE_SHIP_ENHANCE: return "common_ship_item_t.png";
    case Information::ITEM_TYPE_TREASURE_TICKET: return "item_t_treasure_ticket.png";
    case Information::ITEM_TYPE_VINCLA_BOSS_TICKET:
        return rzlayout::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_BOSS_COIN_V2
            .getFilename();
    case Information::ITEM_TYPE_VINCLA_GACHA_TICKET:
        return rzlayout::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_TREASURE_TICKET_V2
            .getFilename();
    case Information::ITEM_TYPE_VINCLA_PROOF: return "item_t_vincla_symbol.png";
    case Information::ITEM_TYPE_GREAT_FEAST_STONE_SPRING: return "item_t_ooutage_stone_1.png";
    case Information::ITEM_TYPE_GREAT_FEAST_STONE_SUMMER: return "item_t_ooutage_stone_2.png";
    case Information::ITEM_TYPE_GREAT_FEAST_STONE_AUTUMN: return "item_t_ooutage_stone_3.png";
    case Information::ITEM_TYPE_GREAT_FEAST_STONE_WINTER: return "item_t_ooutage_stone_4.png";
    case Information::ITEM_TYPE_COOP_MEDAL: return "item_t_CoopMedal.png";
    default: break;
    }
    // A luck drop uses one fixed row of the table, whatever its contentId says.
    const int64_t id = item.type == Information::ITEM_TYPE_LUCK_DROP ? kLuckDrop : item.contentId;
    return findRows<Item>(Item::UniqueId == id).first(&Item::thumbnailImageFileName, "");
}

void addContents(InfoColumn& column, Icons& tappable, const rzlayout::Layout& title,
                 const std::vector<Information::Content>& contents, bool areBosses = false) {
    // Leaves out the title, too, when there is nothing to list, so callers needn't check for empty
    // lists.
    if (contents.empty()) {
        return;
    }
    column.addPicture(title.getFilename());
    std::vector<Node*> icons;
    for (const Information::Content& content : contents) {
        // This type marks a character, whose id is in contentId. Everything else is a thing, which
        // gets a picture and a label but can't be tapped.
        if (content.type == Information::ITEM_TYPE_NONE) {
            icons.push_back(createCharacterIcon(content.contentId, content.displayType));
            // A tap on a secret character would open his details and reveal him, so he isn't
            // tappable. A boss stays tappable in any case, because a tap on him merely chooses
            // him.
            if (areBosses || !isSecret(content.contentId, content.displayType)) {
                tappable.push_back({icons.back(), content.contentId, areBosses});
            }
        } else {
            icons.push_back(safeCreateForCCSprite(fileOf(content)));
            addLabel(icons.back(), content.displayType);
        }
    }
    column.addIcons(icons);
}

void addTags(InfoColumn& column, int64_t characterId) {
    column.addPicture(QUEST_INFO_TITLE_CHARACTER_TAG.getFilename());
    const auto tags = MstCharacterTagModel::getCharacterTags(characterId, true);
    // A character without tags gets a text, so that the title doesn't stand alone.
    if (tags.empty()) {
        column.addText(text::CHARACTER_HAS_NO_CHARACTER_TAG);
    } else {
        column.addNode(CharacterTags::createTags(tags, true));
    }
}

// Of several bosses one is framed: it is his tags that follow.
void addBosses(InfoColumn& column, Icons& tappable, const std::vector<Information::Content>& bosses,
               int64_t chosen) {
    if (bosses.empty()) {
        return;
    }
    // The list may already hold icons from other parts of the page. With 4 icons before this call,
    // the bosses begin at index 4, and the search below starts there.
    const size_t first = tappable.size();
    addContents(column, tappable, QUEST_INFO_TITLE_BOSS, bosses, true);
    if (tappable.size() == first) {
        return;  // there are only things, no characters
    }
    const auto begin = tappable.begin() + static_cast<std::ptrdiff_t>(first);
    const auto found = std::find_if(
        begin, tappable.end(),
        [chosen](const InformationPage::Icon& icon) { return icon.characterId == chosen; });
    // If nobody has been chosen, or the chosen id isn't among these bosses, the first one counts
    // as chosen. The reference points into tappable, so nothing may be added to that list while it
    // is in use.
    const InformationPage::Icon& boss = found == tappable.end() ? *begin : *found;
    if (bosses.size() > 1) {
        const engine::Size& size = boss.node->getContentSize();
        UtilityForKorvel::addChildAt(
            boss.node, safeCreateForCCSprite("common_battleinfo_character_select.png"),
            {size.width / 2, size.height / 2});
    }
    addTags(column, boss.characterId);
}

// Ids up to here stand for states, higher ones for attributes.
constexpr int64_t kAttributes = 9999;

// Id 5 is state 5, whereas 10003 is attribute 4, as 9999 is taken off.
Node* createState(int64_t id) {
    return id > kAttributes
               ? safeCreateForCCSprite(UtilityForCharacter::getQuestAttributeIconFilename(
                     static_cast<int>(id - kAttributes)))
               : Quest::createStatePicture(static_cast<Quest::StateKind>(id), 0);
}

// Texts name states by their numbers: "<state_id=5>" becomes the picture.
std::string withPictures(const std::string& text) {
    constexpr std::string_view kTag = "<state_id=";
    std::string result;
    // Everything before this position has already been copied to the result or replaced.
    size_t end = 0;
    // In "a<state_id=5>b" the tag is found at 1 and its number is read from 11. The parser stops
    // at the ">" at 12, so copying goes on at 13 with the "b".
    for (size_t at = 0; (at = text.find(kTag, end)) != std::string::npos;) {
        int id = 0;
        const char* const last = text.data() + text.size();
        const auto number = std::from_chars(text.data() + at + kTag.size(), last, id);
        // A tag without a number, with one too large for an int or without its ">" stays in the
        // text as it is. The search goes on behind the tag's beginning, so it can't find the same
        // one again. The end of the text is tested before the character there is read.
        if (number.ec != std::errc() || number.ptr == last || *number.ptr != '>') {
            result.append(text, end, at + kTag.size() - end);
            end = at + kTag.size();
            continue;
        }
        result.append(text, end, at - end);
        // Some states have no picture of their own.
        const auto state = static_cast<Quest::StateKind>(id == 12 ? 1 : id);
        result += "<icon=" +
                  (id > kAttributes ? UtilityForCharacter::getQuestAttributeIconFilename(
                                          static_cast<int>(id - kAttributes))
                                    : std::string(Quest::picturesOf(state).still)) +
                  ">";
        end = static_cast<size_t>(number.ptr - text.data()) + 1;
    }
    // Adds what follows the last tag, or the whole text if there was none.
    return result.append(text, end);
}

std::vector<std::string> linesOf(const std::string& text) {
    std::vector<std::string> lines;
    std::istringstream stream(text);
    // Empty lines in between are kept, because addBehaviour pairs lines with icons by their
    // position: a blank second line leaves the second icon without text instead of moving the
    // third line up.
    for (std::string line; std::getline(stream, line);) {
        lines.push_back(line);
    }
    return lines;
}

// What the enemies do, a line for each of their states.
void addBehaviour(InfoColumn& column, const Information::Information& information) {
    const std::vector<std::string> lines = linesOf(information.gimmickText);
    // Icons and lines may differ in number. With three icons and two lines there are three rows,
    // the last with an empty text; a line without an icon gets an empty node in its place.
    const size_t count = std::max(information.stateIconIds.size(), lines.size());
    if (count > 0) {
        column.addPicture(QUEST_INFO_TITLE_GIMMICK.getFilename());
    }
    for (size_t i = 0; i < count; ++i) {
        column.addRow(i < information.stateIconIds.size() ? createState(information.stateIconIds[i])
                                                          : Node::create(),
                      i < lines.size() ? withPictures(lines[i]) : std::string());
    }
}

// ---- the guide ----

// What sets off the enemies' actions, in the order in which it is told.
constexpr std::pair<int, const char*> kTriggers[] = {{7, ""},
                                                     {6, "mapbattle_battleinfo_label_04.png"},
                                                     {1, "mapbattle_battleinfo_label_01.png"},
                                                     {5, "mapbattle_battleinfo_label_02.png"},
                                                     {4, "mapbattle_battleinfo_label_03.png"},
                                                     {2, "mapbattle_battleinfo_label_05.png"},
                                                     {3, "mapbattle_battleinfo_label_06.png"}};

void addGimmicks(InfoColumn& column, const Guide::Wave& wave) {
    // The table sets the order on the page, which isn't that of the numbers. A gimmick whose
    // trigger isn't in the table doesn't appear, so a new kind of trigger needs an entry there.
    for (const auto& [trigger, label] : kTriggers) {
        for (const Guide::Gimmick& gimmick : wave.gimmicksOf(trigger)) {
            // An empty label, as for trigger 7, means that the gimmick is told without a heading.
            if (*label) {
                column.addPicture(label, 2);
            }
            std::string conditions;
            // The delimiter goes before each condition but the first, so two conditions become one
            // line with a single delimiter between them.
            for (const std::string& condition : gimmick.conditionTexts) {
                conditions +=
                    (conditions.empty() ? "" : text::INFORMATION_GUIDE_CONDITION_DELIMITER.get()) +
                    withPictures(condition);
            }
            if (!conditions.empty()) {
                column.addText(conditions);
            }
            // Here the texts set the number of rows: a text without an icon gets an empty node,
            // while icons beyond the last text are dropped, unlike in addBehaviour.
            for (size_t i = 0; i < gimmick.texts.size(); ++i) {
                column.addRow(
                    i < gimmick.iconIds.size() ? createState(gimmick.iconIds[i]) : Node::create(),
                    withPictures(gimmick.texts[i]));
            }
        }
    }
}

std::string titleOf(const Guide::Wave& wave) {
    // The pattern's number is told only if it is above 0.
    return wave.pattern > 0 ? formatText(text::INFORMATION_GUIDE_PATTERN_BATTLE.get(),
                                         wave.name.c_str(), wave.pattern)
                            : formatText(text::INFORMATION_GUIDE_BATTLE.get(), wave.name.c_str());
}

void addWaveTitle(InfoColumn& column, const Guide::Wave& wave) {
    // A lowest level above 0 marks a wave of a trail, which has a title bar of its own.
    Sprite* bar =
        safeCreateForCCSprite(wave.minTrailLevel > 0 ? "trail_battleinfo_subtitle.png"
                                                     : QUEST_GUIDE_TITLE_WAVE.getFilename());
    const engine::Size& size = bar->getContentSize();
    UtilityForKorvel::addChildAt(
        bar,
        RZLabelTTF::createWithColor(titleOf(wave), FontCodes::FONT_PATTERN_13,
                                    FontCodes::FONT_COLOR_YELLOW),
        {size.width / 2, size.height / 2});
    column.addNode(bar);
}

// Adds what a wave holds but not its title. The title is left to addWaves, because the guide for
// two uses this function, too, and there a wave's name is a boss's id, not a text to read.
void addWave(InfoColumn& column, const Guide::Wave& wave) {
    for (const std::string& line : {wave.levelConditionText, wave.layout}) {
        if (!line.empty()) {
            column.addText(line);
        }
    }
    for (const std::string& status : wave.enemyStatuses) {
        column.addText(status, FontCodes::FONT_PATTERN_10);
    }
    addGimmicks(column, wave);
    column.addGap(8);
}

Node* createLevelBar(const Guide::Wave& wave, bool isOpen) {
    constexpr int kFont = RZLabelAtlas::FONT_TYPE_TRAIL_BATTLEINFO_ACCORDION_LV_NUM;
    Sprite* bar = safeCreateForCCSprite(isOpen ? "trail_battleinfo_accordion_bar_open.png"
                                               : "trail_battleinfo_accordion_bar_close.png");
    const float middle = bar->getContentSize().height / 2;
    // Parts that couldn't be created are passed over, so the bar may lack one but is still usable.
    const auto add = [bar, middle](Node* part, float x, float anchor) {
        if (part) {
            UtilityForKorvel::addChildAt(bar, part, {x, middle}, {anchor, 0.5f});
        }
    };
    add(safeCreateForCCSprite("trail_battleinfo_accordion_txt_lv.png"), 52, 0);
    // The lower number ends at 132 and the upper one begins at 156, with the dash centered at 144
    // between them. Both thus keep their distance of 12 from its middle, however many digits they
    // have.
    add(RZLabelAtlas::create(std::to_string(wave.minTrailLevel), kFont), 132, 1);
    add(safeCreateForCCSprite("trail_battleinfo_accordion_txt_wavedash.png"), 144, 0.5f);
    add(RZLabelAtlas::create(std::to_string(wave.maxTrailLevel), kFont), 156, 0);
    return bar;
}

// On trails the waves of several levels follow each other, each under its bar.
void addWaves(InfoColumn& column, Icons& tappable, const std::vector<Guide::Wave>& waves,
              const std::set<int>& openTrailLevels) {
    // The level whose bar was added last. For waves with the lowest levels 1, 1 and 11, a bar
    // comes before the first and the third. Waves of one level have to follow each other, or the
    // level would get a second bar.
    int shown = 0;
    for (const Guide::Wave& wave : waves) {
        // Waves without a level have no bar to open them, so they are shown in any case.
        const bool isOpen = !wave.minTrailLevel || openTrailLevels.contains(wave.minTrailLevel);
        if (wave.minTrailLevel && wave.minTrailLevel != shown) {
            shown = wave.minTrailLevel;
            Node* bar = createLevelBar(wave, isOpen);
            column.addNode(bar);
            // The bar is listed even while it is closed, since a tap on it is what opens it. The
            // layer uses this level as the key in its set of open levels.
            tappable.push_back({.node = bar, .trailLevel = shown});
        }
        if (isOpen) {
            addWaveTitle(column, wave);
            addWave(column, wave);
        }
    }
}

// Characters with their places in the ranking, and a mark at those that the player has.
void addRanked(InfoColumn& column, Icons& tappable, const rzlayout::Layout& title,
               const std::vector<int64_t>& ids) {
    column.addPicture(title.getFilename());
    // An empty ranking keeps its title and says so in a text. To leave out the ranking altogether,
    // createGuide gets a null pointer instead.
    if (ids.empty()) {
        column.addText(text::INFORMATION_GUIDE_AGGREGATE);
        return;
    }
    std::vector<Node*> icons;
    for (const int64_t id : ids) {
        Node* icon = createCharacterIcon(id);
        Node* badge = safeCreateForCCSprite(QUEST_GUIDE_RANK.getFilename());
        const engine::Size& size = badge->getContentSize();
        // The icon joins the list after its badge is made, so the rank is the number of earlier
        // icons plus one: with two icons in the list the next character is third.
        UtilityForKorvel::addChildAt(
            badge,
            RZLabelTTF::createNormalFont(
                formatText(text::INFORMATION_GUIDE_RANK.get(), icons.size() + 1),
                FontCodes::FONT_PATTERN_10),
            {size.width / 2 - 2, size.height / 2 + 1.5f});
        UtilityForKorvel::addChildAt(icon, badge, {-7, -12}, {});
        // The player only ever has the whole character, not a single form.
        if (CharacterDataManager::isHoldCharacter(VersusForms::getWholeId(static_cast<int>(id)))) {
            UtilityForKorvel::addChildAt(
                icon, safeCreateForCCSprite(QUEST_GUIDE_HAS_CHARACTER.getFilename()),
                {icon->getContentSize().width + 4, icon->getContentSize().height + 4}, {1, 1});
        }
        icons.push_back(icon);
        // With isHighest the layer opens the whole character at his highest instead of the
        // recommended one.
        tappable.push_back({.node = icon, .characterId = id, .isHighest = true});
    }
    column.addIcons(icons);
}

// After how many turns the quest is lost; 0 for never.
int readTurnLimit(int questId) {
    using Condition = MstQuestConditionModel;
    int64_t limit = 0;
    for (const Condition& condition : Condition::getConditionData(questId)) {
        const JsonTree tree(condition.effectsJson);
        // A row whose effects can't be read is passed over. If there are several rows with a turn
        // limit, the last one decides, and one that doesn't force the end sets the limit back to
        // 0.
        if (condition.conditionType == Condition::CONDITION_TYPE_TURN_LIMIT && tree) {
            const ServerObject effects(tree);
            limit = effects.integer("force_gameover") == 1 ? effects.integer("limit") : 0;
        }
    }
    // Keeps the number within 0 to 9999: a limit of 20000 becomes 9999, a negative one 0, which
    // stands for no limit.
    return static_cast<int>(std::clamp<int64_t>(limit, 0, 9999));
}

void addRecommended(InfoColumn& column, Icons& tappable, const std::vector<int64_t>& ids) {
    if (ids.empty()) {
        return;
    }
    column.addPicture(QUEST_GUIDE_TITLE_RECOMMEND_CHARACTER.getFilename());
    std::vector<Node*> icons;
    for (const int64_t id : ids) {
        icons.push_back(createCharacterIcon(id));
        // These icons are no bosses, so a tap opens the character's details where the layer allows
        // it.
        tappable.push_back({icons.back(), id});
    }
    column.addIcons(icons);
}

void addTurnLimit(InfoColumn& column, int questId) {
    // Without a limit nothing is added, so callers needn't check.
    if (const int turns = readTurnLimit(questId); turns > 0) {
        column.addText(formatText(text::FORCE_GAME_OVER_TURN_LIMIT.get(), turns));
    }
}

}  // namespace

InformationPage InformationPage::createInformation(const QuestInfo& quest, int64_t chosenBoss,
                                                   Players players) {
    const auto information = Information::getInformationFromQuestId(quest.questId);
    InformationPage page;
    InfoColumn column(kWidth);
    column.addGap(4);
    // For two it always costs its stamina.
    if (players == Players::One && Quest::kindOf(quest.areaId).costsStamina &&
        quest.getStamina() != 0 && QuestDataManager::getStaminaOfNextPlay(quest) == 0) {
        // The quest has a price, yet its next play costs nothing.
        column.addText(text::INFORMATION_FIRST_CLEAR);
    }
    if (UserQuestModel::isExistClearedDeck(quest.questId)) {
        column.addRow(
            safeCreateForCCSprite(rzlayout::attention_badge::COMMON_ATTENTION_CIRCLE.getFilename()),
            text::QUEST_TITLE_HAS_CLEAR_DECK);
    }
    column.addGap(4);
    // For one player a quest without bosses ends here, even if rewards are known for it. For two,
    // missing bosses don't matter, only a missing row does. The hints added above stay on the
    // page, and its list of icons is empty.
    if (information.questId == 0 || (players == Players::One && information.bosses.empty())) {
        column.addPicture(QUEST_INFO_NON_AVAIRABLE.getFilename());
        page.content = column.build();
        return page;
    }
    // On a main quest for two the bosses are left to createGuideForTwo, which also lets the player
    // choose among them.
    if (players != Players::TwoOnMainQuest) {
        addBosses(column, page.icons, information.bosses, chosenBoss);
    }
    // In the event for two, createGuide tells both of these when the quest has no waves in its
    // guide.
    if (players != Players::TwoInEvent) {
        addBehaviour(column, information);
        addContents(column, page.icons, QUEST_INFO_TITLE_CHARACTER, information.drops);
    }
    addContents(column, page.icons, QUEST_INFO_TITLE_SKILLBOOK, information.books);
    addContents(column, page.icons, QUEST_INFO_TITLE_MATERIAL, information.materials);
    addContents(column, page.icons, QUEST_INFO_TITLE_ITEM, information.items);
    page.content = column.build();
    return page;
}

InformationPage InformationPage::createGuide(const QuestInfo& quest, int64_t chosenBoss,
                                             const QuestRequests::CaptureCharacters* best,
                                             const std::set<int>& openTrailLevels,
                                             const std::string& note) {
    const auto guide = Guide::getGimmickInformationFromQuestId(quest.questId, false);
    InformationPage page;
    InfoColumn column(kWidth);
    column.addGap(12);
    // Only a voyage area shows its bosses on this page as well, with the same choice as on the
    // information page.
    if (MstAreaModel::isVoyageArea(quest.areaId)) {
        addBosses(column, page.icons, Information::getInformationFromQuestId(quest.questId).bosses,
                  chosenBoss);
    }
    if (best) {
        addRanked(column, page.icons, QUEST_GUIDE_TITLE_EVERYES_LEADER_CHARACTER, best->leaderIds);
        addRanked(column, page.icons, QUEST_GUIDE_TITLE_EVERYES_MEMBER_CHARACTER, best->memberIds);
    }
    if (!note.empty()) {
        column.addText(note, FontCodes::FONT_PATTERN_10);
    }
    addRecommended(column, page.icons, guide.recommendCharacterIds);
    if (!guide.waves.empty()) {
        column.addPicture(QUEST_GUIDE_TITLE_GIMMICK.getFilename());
    }
    // The limit stands between the title and the waves. A quest without waves can still have a
    // limit, which then appears without that title.
    addTurnLimit(column, quest.questId);
    if (!guide.waves.empty()) {
        addWaves(column, page.icons, guide.waves, openTrailLevels);
    } else if (MstCoopQuestModel::isOfEvent(quest.questId)) {
        // In the co-op event the guide is the first page, so it tells this, too.
        const auto information = Information::getInformationFromQuestId(quest.questId);
        addBehaviour(column, information);
        addContents(column, page.icons, QUEST_INFO_TITLE_CHARACTER, information.drops);
    }
    page.content = column.build();
    return page;
}

InformationPage InformationPage::createGuideForTwo(const QuestInfo& quest, int64_t chosenBoss) {
    const auto guide = Guide::getGimmickInformationFromQuestId(quest.questId, true);
    InformationPage page;
    InfoColumn column(kWidth);
    column.addGap(12);
    // Such a wave is called by its boss's id.
    const Guide::Wave* shown = nullptr;
    std::vector<Node*> icons;
    for (const Guide::Wave& wave : guide.waves) {
        // A name that doesn't begin with a number gives 0. Such a wave is passed over, as is one
        // whose id belongs to no known character, so each icon below stands for a real boss.
        const int64_t id = std::atoll(wave.name.c_str());
        const auto boss = MstCharacterModel::createModel(static_cast<int>(id));
        if (id <= 0 || !boss) {
            continue;
        }
        icons.push_back(createCharacterIcon(id));
        page.icons.push_back({icons.back(), id, true});
        // The first usable wave is taken at once and gives way to that of the chosen boss. With
        // the bosses 10, 20 and 30 and 20 chosen, it is first 10, then 20. If the chosen id isn't
        // there, the first wave remains. The pointer goes into guide.waves, so the guide has to
        // outlive its use.
        if (!shown || id == chosenBoss) {
            shown = &wave;
        }
    }
    if (shown) {
        // The search can't fail, since the loop added an icon with this id for the wave that is
        // shown.
        const auto selected = std::ranges::find(page.icons, std::atoll(shown->name.c_str()),
                                                &InformationPage::Icon::characterId);
        const engine::Size& size = selected->node->getContentSize();
        UtilityForKorvel::addChildAt(
            selected->node, safeCreateForCCSprite("fight_together_battleinfo_character_select.png"),
            {size.width / 2, size.height / 2});
        column.addPicture("common_quest_help_title_01.png");
        column.addIcons(icons);
        // This has to come before addRecommended, which adds to page.icons and may thereby make
        // the iterator "selected" invalid.
        addTags(column, selected->characterId);
        addRecommended(column, page.icons, guide.recommendCharacterIds);
        column.addPicture(QUEST_GUIDE_TITLE_GIMMICK.getFilename());
        addTurnLimit(column, quest.questId);
        // Only the chosen boss's wave is told; another choice builds the page again.
        addWave(column, *shown);
    } else {
        // Reached when no wave names a known boss. The turn limit and the recommended characters
        // are then left out as well.
        column.addPicture(QUEST_INFO_NON_AVAIRABLE.getFilename());
    }
    page.content = column.build();
    return page;
}
