#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "resources/ResList.h"
#include "resources/ResourceSelection.h"

// What the device lacks of the server's list and what it has too much. The comparison may run on
// any thread; it changes nothing.
class ResListComparison {
public:
    // Containers are looked into when they are validated, or when their size is wrong. Unlisted
    // ones are only searched for when their types are cleaned.
    ResListComparison(std::shared_ptr<const ResList> list, const ResourceSelection& selection,
                      bool isValidated, bool isCleaned);

    // To be fetched, in the order of the list.
    const std::vector<const ResEntry*>& missing() const { return m_missing; }
    int64_t missingSize() const;
    // Nothing is missing, not even of the types that the selection leaves out.
    bool isComplete() const { return m_isComplete; }

    // Deletes what is damaged or not listed any more, with each call as much as a frame has time
    // for; false when nothing is left. Main thread only.
    bool removeOldResources();

private:
    const std::shared_ptr<const ResList> m_list;
    std::vector<const ResEntry*> m_missing;
    std::vector<std::string> m_old;
    bool m_isComplete = true;
};
