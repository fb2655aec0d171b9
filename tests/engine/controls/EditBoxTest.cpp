/*
 * Checks an edit box together with the text dialog of a simulated phone. A tap or startEditing
 * opens the dialog, enterText answers it, and the answer reaches the box and its delegate with the
 * next phone.frame, so the tests run a frame before they look. The delegate writes down what it is
 * told in one list, which lets a test compare the order of different callbacks.
 */
#include "engine/controls/EditBox.h"

#include <gmock/gmock.h>

#include "engine/Director.h"
#include "engine/NineSlice.h"
#include "engine/Scene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/Paint.h"
#include "tests/kit/TestPhone.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct Screen : EditBoxDelegate {
    void editBoxEditingDidBegin(EditBox*) override { heard.push_back("begin"); }
    void editBoxEditingDidEnd(EditBox*) override { heard.push_back("end"); }
    void editBoxTextChanged(EditBox*, const std::string& text) override { heard.push_back(text); }
    void editBoxReturn(EditBox*) override { heard.push_back("return"); }
    void keyboardWillShow(const KeyboardInfo&) override { heard.push_back("keyboard"); }
    std::vector<std::string> heard;
};

class EditBoxTest : public testing::Test {
protected:
    EditBoxTest() {
        paintFrame("frame", 40);
        Scene* scene = Scene::create();
        if (Director::instance().getRunningScene()) {
            Director::instance().replaceScene(scene);
        } else {
            Director::instance().runScene(scene);
        }
        phone.frame();
        box = EditBox::create({100, 40}, NineSlice::create("frame"));
        box->setPosition({160, 240});
        box->setDelegate(&screen);
        scene->addChild(box);
    }
    ~EditBoxTest() override {
        // The delegate goes first, so that nothing the box does while the director is reset is
        // reported to screen. The box must not be null here.
        box->setDelegate(nullptr);
        Director::instance().reset();
    }

    Phone& phone = testPhone();
    Screen screen;
    Ref<EditBox> box;
};

}  // namespace

TEST_F(EditBoxTest, ATapOpensTheDialogAndItsTextComesBack) {
    phone.tap(160, 240);
    EXPECT_THAT(screen.heard, ElementsAre("begin", "keyboard"));
    phone.enterText("船長");
    // The answer waits for the next frame, so the box is still empty at this point.
    EXPECT_EQ(box->getText(), "");
    phone.frame();
    EXPECT_THAT(screen.heard, ElementsAre("begin", "keyboard", "船長", "end", "return"));
    EXPECT_EQ(box->getText(), "船長");
    // The dialog starts with what is there and keeps to the limit.
    box->setMaxLength(3);
    box->startEditing();
    // The dialog already holds two characters, so a limit of 3 leaves room for only the first
    // digit. The limit counts characters, not bytes: these two alone take six bytes in UTF-8.
    phone.enterText("123");
    phone.frame();
    EXPECT_EQ(box->getText(), "船長1");
}

TEST_F(EditBoxTest, LeavingTheSceneEndsTheEditing) {
    box->startEditing();
    box->removeFromParent();
    phone.frame();
    EXPECT_EQ(screen.heard.back(), "return");

    // An answer for a box that has gone is dropped.
    screen.heard.clear();
    box->startEditing();
    screen.heard.clear();
    Ref<EditBox> next = EditBox::create({10, 30}, NineSlice::create("frame"));
    // The fixture gets a new box, which its destructor needs, and next takes the old one. The old
    // box has left the scene, so clearing next gives up the test's last hold on it while its
    // dialog is still open.
    std::swap(box, next);
    next = nullptr;
    phone.frame();
    phone.enterText("late");
    phone.frame();
    EXPECT_THAT(screen.heard, ElementsAre());
}

TEST_F(EditBoxTest, ADialogAndItsBoxOutliveThePause) {
    box->setText("海賊");
    const std::string before = phone.folder() + "/before.png";
    const std::string after = phone.folder() + "/after.png";
    ASSERT_TRUE(phone.savePicture(before));
    phone.tap(160, 240);
    phone.pause();
    phone.frame();
    phone.resume();
    phone.enterText("船");
    phone.frame();
    EXPECT_EQ(box->getText(), "海賊船");
    // The same text as in the first picture is set again, so the two files can be compared byte
    // for byte.
    box->setText("海賊");
    ASSERT_TRUE(phone.savePicture(after));
    EXPECT_TRUE(readFile(before) == readFile(after));
}

TEST_F(EditBoxTest, ShowsTheTextItsMaskOrThePlaceholder) {
    box->setPlaceHolder("name");
    EXPECT_TRUE(box->isPlaceHolderLabelVisible());
    box->setText("abc");
    EXPECT_FALSE(box->isPlaceHolderLabelVisible());
    EXPECT_TRUE(box->isLabelVisible());
    box->setPlaceHolder("other");
    EXPECT_FALSE(box->isPlaceHolderLabelVisible());
    const Size plain = box->getTextContentSize();
    // This is the width of the box, not of the three letters.
    EXPECT_EQ(plain.width, 100);
    box->setInputFlag(InputFlag::Password);
    EXPECT_EQ(box->getText(), "abc");
    box->setText("");
    EXPECT_TRUE(box->isPlaceHolderLabelVisible());
    EXPECT_FALSE(box->isLabelVisible());
    // 0 is the default and sets no limit, as the first test enters its text without one.
    EXPECT_EQ(box->getMaxLength(), 0);
}
