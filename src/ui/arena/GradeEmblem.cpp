/*
 * Puts a grade's emblem together from pictures and lists in words how the grades are reached. Both
 * sizes run through createEmblem() and differ in their Look alone, which names the files and
 * places the parts. The frame is the parent of the metal and the stars, so the caller gets one
 * node to place. getConditions() draws nothing; it turns the rows of the grade table into texts.
 */
#include "ui/arena/GradeEmblem.h"

#include <array>

#include "db/models/master/arena/MstPiratesGradeModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/zurovez_eraro_top.h"
#include "ui/util/UtilityForLayout.h"

namespace text = rzresource::zurovez_eraro_top;

namespace {

constexpr int kStars = 4;

struct Look {
    const char* prefix;
    const char* frame;
    // How far each star stands from the emblem's middle, in the order in which they are lit.
    std::array<float, kStars> stars;
    // Lifts the metal's picture off the frame's middle, while the stars stay level with it.
    float rise;
};
constexpr Look kSmall{"icon_grade", "icon_grade_none.png", {-32, -20, 20, 32}, 0};
constexpr Look kSeason{"zurovez_eraro_season_icon_grade",
                       "zurovez_eraro_season_frame_grade.png",
                       {-46, -26, 26, 46},
                       2};
// From the lowest metal up, four grades to each, which covers grades 1 to 20. The names are parts
// of file names.
constexpr const char* kMetals[]{"06_copper", "05_silver", "04_gold", "03_platina", "02_red"};

engine::Node* createEmblem(int grade, const Look& look) {
    if (grade < 0 || grade > GradeEmblem::HIGHEST) {
        return nullptr;
    }
    // Both ends of the scale are a single picture without stars. They must leave here: 21 would
    // give (21 - 1) / 4 = 5 below, one past the last metal.
    if (grade == 0 || grade == GradeEmblem::HIGHEST) {
        return UtilityForLayout::safeCreateForCCSprite(
            grade == 0 ? look.frame : std::string(look.prefix) + "01.png");
    }
    engine::Sprite* const frame = UtilityForLayout::safeCreateForCCSprite(look.frame);
    const engine::Point middle = engine::Rect({}, frame->getContentSize()).center();
    // Counting from grade 1, the quotient picks the metal and the remainder the last star lit.
    // Grade 7 gives 6 / 4 = 1, silver, and 6 % 4 = 2, so stars 0, 1 and 2 are lit.
    const std::string metal = std::string(look.prefix) + kMetals[(grade - 1) / kStars];
    const auto add = [frame](const std::string& file, const engine::Point& place) {
        engine::Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(file);
        sprite->setPosition(place);
        frame->addChild(sprite);
    };
    add(metal + ".png", middle + engine::Point{0, look.rise});
    for (int star = 0; star <= (grade - 1) % kStars; ++star) {
        add(metal + "_star.png", middle + engine::Point{look.stars[star], 0});
    }
    return frame;
}

std::string conditionOf(const MstPiratesGradeModel& grade) {
    // A maxRanking of 0 is no place to name, so this text is filled with minRanking instead.
    if (grade.maxRanking == 0) {
        return formatText(text::GRADE_CONDITION_FINAL_HIGH_ENTRY_MESSAGE.get(),
                          grade.minRanking.value());
    }
    const bool isFinal = grade.zurovezEraroStageType.value() == "ZurovezEraroStage::Final";
    // A range of a single place, such as 1 to 1, gets a text of its own; a wider one is told by
    // its maxRanking alone.
    const bool isOnePlace = grade.minRanking == grade.maxRanking;
    const rzresource::StringResource& words =
        isFinal      ? isOnePlace ? text::GRADE_CONDITION_FINAL_HIGH_MESSAGE
                                  : text::GRADE_CONDITION_FINAL_HIGH_WITHIN_MESSAGE
        : isOnePlace ? text::GRADE_CONDITION_FINAL_LOW_MESSAGE
                     : text::GRADE_CONDITION_FINAL_LOW_WITHIN_MESSAGE;
    return formatText(words.get(), grade.maxRanking.value());
}

}  // namespace

engine::Node* GradeEmblem::create(int grade) {
    return createEmblem(grade, kSmall);
}

engine::Node* GradeEmblem::createForSeason(int grade) {
    return createEmblem(grade, kSeason);
}

std::vector<std::string> GradeEmblem::getConditions() {
    // This entry for grade 0 moves the rows on by one: the first row lands at index 1. A text
    // matches its grade's number as long as the rows come in the order of the grades.
    std::vector<std::string> conditions{text::GRADE_CONDITION_NO_MESSAGE};
    for (const MstPiratesGradeModel& grade : MstPiratesGradeModel::getAllPiratesGradeModel()) {
        conditions.push_back(conditionOf(grade));
    }
    return conditions;
}
