/*
 * Steps a particle system by hand and checks its colors, its end, its restart and the reading of
 * its settings. The one particle of spark() lives 2 seconds, so its age and color follow from the
 * number of update() calls. The last test writes a small plist and reads it back, then expects
 * null for a huge count and for a file that isn't there.
 */
#include "framework/ui/particles/LTParticleSystem.h"

#include <gtest/gtest.h>

#include "framework/core/SafeFile.h"
#include "tests/kit/Stage.h"

using lussetBase::LTParticleSystem;

namespace {

LTParticleSystem::Settings spark() {
    LTParticleSystem::Settings settings;
    settings.count = 1;
    settings.life = {2};
    settings.startSize = {40};
    settings.endSize = {LTParticleSystem::kSameAsStart};
    settings.position = LTParticleSystem::Position::Grouped;
    settings.start = {{1, 0, 0, 1}};
    settings.middle = {{0, 1, 0, 1}};
    settings.end = {{0, 0, 1, 1}};
    return settings;
}

TEST(ParticleSystem, ColorsGoOverTheMiddle) {
    Stage stage;
    const engine::Ref<LTParticleSystem> system = LTParticleSystem::create(spark(), nullptr);
    stage.scene()->addChild(system);
    system->setPosition({160, 240});
    system->unscheduleUpdate();
    system->update(2.001f);  // born, and a step older
    ASSERT_EQ(system->getParticleCount(), 0u) << "it lived for less than the step";
    const float step = 0.01f;
    // Small steps until the next birth keep the new particle's age to about one step, so it is
    // still almost pure red.
    while (system->getParticleCount() == 0) {
        system->update(step);
    }
    EXPECT_GT(system->getColor(0).r, 0.98f);
    // 99 steps of 0.01 bring it to about 1 second, half its life, where green peaks. The 97 below
    // bring it to about 1.96, nearly blue and just short of its end at 2.
    for (int i = 0; i < 99; ++i) {
        system->update(step);
    }
    EXPECT_NEAR(system->getColor(0).g, 1, 0.02f);
    EXPECT_EQ(colorAt(*stage.picture(), 160, 240).substr(2, 1), "f");
    for (int i = 0; i < 97; ++i) {
        system->update(step);
    }
    EXPECT_NEAR(system->getColor(0).b, 1, 0.05f);
    EXPECT_EQ(system->getSize(0), 40);

    system->setAutoRemove(true);
    system->stopSystem();
    // The stopped system bears nothing new, so this second outlasts its last particle and it
    // leaves its parent. The Ref above keeps the object alive for the check.
    system->update(1);
    EXPECT_FALSE(system->getParent());
}

TEST(ParticleSystem, BeginsAnewWithFewer) {
    Stage stage;
    LTParticleSystem::Settings settings = spark();
    settings.count = 2;
    LTParticleSystem* const system = LTParticleSystem::create(settings, nullptr);
    while (system->getParticleCount() < 2) {
        system->update(0.5f);
    }
    ASSERT_TRUE(system->init(spark(), nullptr));
    EXPECT_EQ(system->getParticleCount(), 0u);
}

TEST(ParticleSystem, ReadsItsFile) {
    Stage stage;
    const std::string path = "build/spark.plist";
    const auto write = [&path](int count) {
        return writeFileSafely(
            path, "<plist><dict>\n<key>maxParticles</key>\n<real>" + std::to_string(count) +
                      "</real><key>particleLifespan</key><real>0.5</real>"
                      "<key>startColorVarianceRed</key><real>0.25</real>"
                      "<key>middleColorGreen</key> <real>0.75</real></dict></plist>");
    };
    ASSERT_TRUE(write(12));
    const LTParticleSystem* system = LTParticleSystem::create(path);
    ASSERT_TRUE(system);
    const LTParticleSystem::Settings& settings = system->getSettings();
    EXPECT_EQ(settings.count, 12);
    EXPECT_EQ(settings.life.value, 0.5f);
    EXPECT_EQ(settings.middle.value.g, 0.75f);
    // The file gives a red variance for the start color alone, and the middle takes it over.
    EXPECT_EQ(settings.middle.variance.r, 0.25f);

    ASSERT_TRUE(write(2'000'000'000));
    EXPECT_FALSE(LTParticleSystem::create(path));
    EXPECT_FALSE(LTParticleSystem::create("no such file"));
}

}  // namespace
