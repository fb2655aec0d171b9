#pragma once

#include <yajl/yajl_tree.h>

#include <optional>
#include <string>
#include <vector>

#include "db/user/AppInformation.h"

// Notices of the operators, some of them tied to an event.
class AppInformationModel : public korveldb::AppInformation {
public:
    using AppInformation::AppInformation;

    enum CATEGORY_NUMBER { CATEGORY_NUMBER_NORMAL = 0, CATEGORY_NUMBER_SERIOUS = 1 };

    static void insertFromJson(yajl_val entry);

    // The ordinary ones; those of expired campaigns come last.
    static std::vector<AppInformationModel> getAppInformations();
    static std::optional<AppInformationModel> find(int informationId);
    // Of all serious ones, with a blank line between them.
    static std::string getImportantText();
    static bool isAppInformationExist(int informationId);
    static bool isAppInformationExistByEventId(int eventId);
    static bool isAppInformationExistByEventFolderId(int folderId);
    // The notice about an event or a folder of events; 0 without one.
    static int findAppInfoIdByEventId(int eventId);
    static int findAppInfoIdByEventFolderId(int folderId);
};
