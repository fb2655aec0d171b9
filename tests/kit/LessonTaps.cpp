/*
 * Plays a tutorial through the screen: finds the running scene's Lesson, reads its labels and taps
 * where it waits for a finger. Finding the lesson anew for each question or tap means that no
 * pointer outlives a change of scene.
 */
#include "tests/kit/LessonTaps.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/Director.h"
#include "engine/Scene.h"
#include "engine/TextLabel.h"
#include "phone/Phone.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"

Lesson* findLesson() {
    const engine::Scene* const scene = engine::Director::instance().getRunningScene();
    return scene ? LessonTargets::findBelow<Lesson>(*scene) : nullptr;
}

// The labels are joined without a space between them, so a phrase broken over two lines must be
// asked for without one at the break.
bool lessonSays(const std::string& words) {
    std::string all;
    if (const Lesson* const lesson = findLesson()) {
        for (const engine::TextLabel* const label : findAll<engine::TextLabel>(*lesson)) {
            all += label->getString();
        }
    }
    return all.find(words) != std::string::npos;
}

bool followLesson(Phone& phone) {
    const Lesson* const lesson = findLesson();
    if (!lesson || !lesson->isWaiting()) {
        return false;
    }
    // Used where the lesson waits but has no button; otherwise the middle of the button, in world
    // coordinates, replaces it.
    engine::Point place{160, 300};
    if (const engine::Node* const button = lesson->findButton()) {
        const engine::Size& size = button->getContentSize();
        place = button->convertToWorldSpace({size.width / 2, size.height / 2});
    }
    phone.tap(place.x, place.y);
    return true;
}

bool followLessonsUntil(Phone& phone, const std::function<bool()>& mark,
                        const std::function<void()>& otherwise) {
    const auto act = [&] {
        if (!followLesson(phone)) {
            otherwise();
        }
    };
    if (repeatUntil(phone, mark, act)) {
        return true;
    }
    // Needs a running test, since its name goes into the file name; a slash there would be taken
    // for a folder.
    std::string name = testing::UnitTest::GetInstance()->current_test_info()->name();
    std::ranges::replace(name, '/', '-');  // of a test with parameters
    phone.savePicture(picturePath("lost-" + name));
    return false;
}
