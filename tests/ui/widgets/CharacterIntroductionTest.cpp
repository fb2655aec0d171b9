/*
 * Runs the layer that introduces one character after another and checks when its picture changes:
 * not without data, after a tap or some six seconds with data, and no longer once stopped. Stage
 * time is advanced by hand, so a change can be placed between two moments.
 */
#include <gtest/gtest.h>

#include "db/master/MstCharacter.h"
#include "tests/kit/MasterTest.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Stage.h"
#include "tests/kit/Tidiness.h"
#include "ui/widgets/RZLoadingCharacterIntroductionLayer.h"

namespace {

class CharacterIntroduction : public MasterTest {
protected:
    // Which picture is there.
    engine::Node* shown() const { return m_layer->getChildren().front(); }

    const SampleResources m_resources;
    Stage m_stage;
    // Taken from the stage, so it has to be declared after it.
    engine::Scene* m_scene = m_stage.scene();
    RZLoadingCharacterIntroductionLayer* m_layer = nullptr;
};

TEST_F(CharacterIntroduction, GoesOnByItselfAndByTaps) {
    m_layer = RZLoadingCharacterIntroductionLayer::create();
    m_layer->setPosition({160, 240});
    m_scene->addChild(m_layer);
    m_stage.seconds(7);
    EXPECT_EQ(m_layer->getChildrenCount(), 0) << "before the master data have come";

    std::string rows;
    // Odd ids get a second name and even ones none, so both forms occur.
    for (int id = 12210; id < 14300; ++id) {
        rows += (rows.empty() ? "(" : ", (") + std::to_string(id) + ", '航海士 " +
                std::to_string(id) + "', '" + (id % 2 ? "東の海の英雄" : "") +
                "', '嵐の夜も舵をはなさない、頼れる仲間。')";
    }
    addRows<masterdb::MstCharacter>("serverId, name, subName, description", rows);
    const auto expectChange = [&](bool isExpected, const char* when) {
        // The reference keeps the old picture alive; otherwise a new one could get the same
        // address and seem unchanged. It is taken now and compared when the returned check is
        // called.
        const engine::Ref<engine::Node> before = shown();
        return [this, before, isExpected, when] {
            EXPECT_EQ(shown() != before.get(), isExpected) << when;
        };
    };
    m_stage.tap(10, 10);
    m_stage.seconds(1);
    // Reading the front child needs one to be there.
    ASSERT_GT(m_layer->getChildrenCount(), 0);
    EXPECT_EQ(untidyTexts(m_scene), std::vector<std::string>());
    EXPECT_TRUE(m_stage.picture()->saveToPng(picturePath("character-introduction")));

    std::function<void()> check = expectChange(false, "five seconds after the tap");
    // Now 5.5 seconds after the tap; the next step makes it 6.5, so the change must fall between.
    m_stage.seconds(4.5f);
    check();
    check = expectChange(true, "six seconds after the tap");
    m_stage.seconds(1);
    check();
    m_layer->stop();
    check = expectChange(false, "stopped");
    // Long enough for several changes if the layer were still running.
    m_stage.seconds(20);
    check();
}

}  // namespace
