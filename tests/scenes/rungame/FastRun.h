/*
 * Drives a run under the heaviest load and measures its frames one by one. The constructor builds
 * the course, puts the view and the head into a scene and draws it for a while; each call of
 * frame() then moves the run on by a sixtieth of a second and draws it. Besides the time,
 * mostThings and blows are gathered, with which a test can prove that the load was really there.
 */
#pragma once

#include <algorithm>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Scene.h"
#include "scenes/rungame/RunHead.h"
#include "scenes/rungame/RunView.h"
#include "tests/kit/BestSeconds.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"

// A run at its highest speed, with three patterns at once, blows and warnings: a frame is to take
// less than 4 ms of processor time besides what OpenGL does.
class FastRun {
    // These three have to stay above run: members are built in the order of their declaration, and
    // createCourse(), which fills run, already needs the databases, the resources and m_motions.
    const MasterDatabases m_master;
    const SampleResources m_resources;
    HeldResources m_motions;

public:
    static constexpr double MOST_MILLISECONDS = 4;

    FastRun() : run(createCourse(), 1) {
        m_view = RunView::create(run);
        m_head = RunHead::create(run.getCourse(), 0);
        engine::Scene* const scene = engine::Scene::create();
        scene->addChild(m_view);
        scene->addChild(m_head);
        engine::Director::instance().runScene(scene);
        // What only the first frames cost, such as preparing pictures, is spent here and not
        // measured. The run itself stands still meanwhile.
        for (int i = 0; i < 60; ++i) {
            engine::Director::instance().drawFrame();
        }
    }

    // The scene has to go while the resources are still held, and the members are destroyed only
    // after this body.
    ~FastRun() { engine::Director::instance().reset(); }

    // How long the next frame takes.
    double frame() {
        const auto draw = [this] {
            // The second argument is true in every eleventh step, so five times in the first 60.
            run.step(1.0 / 60, ++m_steps % 11 == 0);
            m_view->show(run);
            m_head->show(run);
            engine::Director::instance().drawFrame();
        };
        const double time = bestSeconds(draw, 1) * 1e3;
        const RunField& field = run.field();
        // Counted after the measurement, so that it doesn't add to the frame's time.
        mostThings =
            std::max(mostThings, field.enemies.size() + field.holes.size() + field.items.size());
        blows += std::ranges::count(run.events(), RunEvent::Struck, &RunEvent::kind);
        return time;
    }

    Run run;
    size_t mostThings = 0;
    int64_t blows = 0;

private:
    RunCourse createCourse() {
        constexpr int64_t kEvent = 902;
        addSampleRows();
        RunCourse course = RunCourse::load(kEvent, [](int) { return true; });
        // The motions of the runner and of each enemy are loaded beforehand, or loading would fall
        // into a measured frame.
        m_motions.add(RESOURCE_CHARACTERS, RunView::RUNNER);
        for (const RunCourse::Enemy& enemy : course.enemies) {
            m_motions.add(RESOURCE_CHARACTERS, enemy.characterId);
        }
        m_motions.loadNow();
        // A score of 1 is enough to speed up, and the pauses shrink to a third, so the run is soon
        // fast and crowded.
        course.speedUpScore = 1;
        course.pause /= 3;
        return course;
    }

    int m_steps = 0;
    RunView* m_view = nullptr;
    RunHead* m_head = nullptr;
};
