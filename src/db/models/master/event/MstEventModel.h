#pragma once

#include <string>
#include <vector>

#include "db/master/MstEvent.h"

// Sets of quests that are there for a time.
class MstEventModel : public masterdb3::MstEvent {
public:
    using MstEvent::MstEvent;

    static constexpr int SCOREEVENTTYPE_NONE = -1;
    static constexpr int SCOREEVENTTYPE_BATTLEROYALE = 1;
    static constexpr int SCOREEVENTTYPE_CHALLENGE = 2;

    static constexpr const char* CATEGORY_ALL = "All";
    static constexpr const char* CATEGORY_OTHER = "Other";
    static constexpr const char* CATEGORY_MATERIAL = "Material";
    static constexpr const char* CATEGORY_COLOSSEUM = "Colosseum";
    static constexpr const char* CATEGORY_CLASH = "Clash";
    static constexpr const char* CATEGORY_ADVENTURE = "Adventure";
    static constexpr const char* CATEGORY_SPECIAL = "Special";
    static constexpr const char* CATEGORY_EVENT = "Event";
    static constexpr const char* CATEGORY_CHALLANGE = "Challenge";

    static constexpr const char* EVENT_ADVENTURE_TYPE = "Event::Adventure";
    static constexpr const char* EVENT_CLASH_TYPE = "Event::Clash";
    static constexpr const char* EVENT_ADVENTURE_COLOSSEUM_TYPE = "Event::Adventure::Colosseum";

    static std::vector<MstEventModel> getRecords(int eventId);
    static std::vector<MstEventModel> getScoreEventRecords(int scoreEventType);
    // Empty for an unknown event.
    static std::string getEventType(int eventId);
    static std::string getEventCategory(int eventId);
    // -1 for none.
    static int getEventGroupId(int eventId);
    // What the events of a group are marked with, whether they run or not; 0 for nothing.
    static int getGroupLabelType(int eventGroupId);
};
