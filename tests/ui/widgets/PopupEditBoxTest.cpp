/*
 * Opens an edit box with a tap, posts the notice that closes it, and checks that text entered
 * afterwards no longer reaches it. Both the box of one line and the one of several go through this
 * in turn. At the end the notice is posted once more, after both boxes have been removed.
 */
#include "ui/widgets/RZPopupEditBox.h"

#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/NotificationCenter.h"
#include "engine/Scene.h"
#include "tests/kit/Paint.h"
#include "tests/kit/TestPhone.h"

namespace {

TEST(PopupEditBox, EndsWhenAMenuOpensOverIt) {
    Phone& phone = testPhone();
    engine::Director& director = engine::Director::instance();
    director.reset();
    engine::Scene* scene = engine::Scene::create();
    director.runScene(scene);
    phone.frame();
    paintFrame("common_text_box.png", 200);

    for (const bool hasLines : {false, true}) {
        RZPopupEditBox* box =
            hasLines ? RZPopupTextViewEditBox::create() : RZPopupEditBox::create();
        EXPECT_EQ(box->getContentSize(), (engine::Size{100, 30}));
        box->setPosition({160, 240});
        scene->addChild(box);
        box->updateEditBoxPosition();
        phone.tap(160, 240);
        phone.frame();
        engine::NotificationCenter::instance().post(RZPopupEditBox::kClose);
        phone.frame();
        // Sent after the close: a box that was still being edited would take it.
        phone.enterText("late");
        phone.frame();
        EXPECT_EQ(box->getText(), "");
        box->removeFromParent();
    }
    phone.frame();
    // Nobody listens any more.
    engine::NotificationCenter::instance().post(RZPopupEditBox::kClose);
    director.reset();
}

}  // namespace
