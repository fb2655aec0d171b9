/*
 * Looks up errands by their own id, by their group or by having a thumbnail, and prepares their
 * texts for display. Each lookup is a query of its own.
 */
#include "db/models/master/home/MstErrandModel.h"

#include "db/models/Rows.h"
#include "framework/core/TextFormat.h"

using Model = MstErrandModel;

std::optional<Model> Model::getErrand(int64_t errandId) {
    return findRows<Model>(ServerId == errandId).first();
}

int64_t Model::getErrandParentId(int64_t errandId) {
    return findRows<Model>(ServerId == errandId).first(&Model::serverParentErrandId, -1);
}

bool Model::hasErrandGroup(int64_t groupId) {
    return findRows<Model>(ErrandGroupId == groupId).isExist();
}

std::vector<Model> Model::getAllImageErrands() {
    return findRows<Model>(ThumbnailImage != "").all();
}

// Only an invitation's title is a format with a place for the inviter. Others skip formatText, so
// that anything in them that looks like a placeholder stays as written.
std::string Model::getTitleWithReplace(const std::string& inviter) const {
    return errandType == ERRAND_TYPE_QUESTDECK_INVITATION ? formatText(title.value(), inviter)
                                                          : title.value();
}

std::string Model::getDescriptionWithReplace(const std::string& inviter) const {
    return errandType == ERRAND_TYPE_QUESTDECK_INVITATION ? formatText(description.value(), inviter)
                                                          : description.value();
}
