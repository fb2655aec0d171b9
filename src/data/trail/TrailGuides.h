#pragma once

#include "db/models/AccountCache.h"

// Each is explained to the player once.
enum class TrailGuide {
    WayToTrail,  // the home sends him there
    LessonWelcome,
    Help,
    Top,
    Treasure,
    Food,
    Quest,
    Arena,
    Character,
    Bonus,
    Boss,
    MapEntered,
    MapCleared,
    BattleLost,
};

// What of the trail was explained to the player already, and whether he still is in its lesson.
class TrailGuides final : AccountCache {
public:
    static TrailGuides& getInstance();

    bool wasShown(TrailGuide guide) const;
    void setShown(TrailGuide guide, bool isShown = true);

    // The lesson has an event and a map of its own.
    bool isInLesson = false;
    // Whether the event that is held is the lesson's.
    bool isAtLessonsTop() const;
    // The home sends the player to the trail.
    bool needsWayToTrail() const;

private:
    void empty() override { isInLesson = false; }
};
