/*
 * Finds the levels of a facility by number or by the grade they require. The grade lookups sort
 * from the highest level down and take the first row, so levels 3, 4 and 5 at one grade give 5.
 */
#include "db/models/master/home/MstFacilityLevelModel.h"

#include "db/models/Rows.h"

using Model = MstFacilityLevelModel;

std::optional<Model> Model::getFacilityLevelModel(int64_t facilityId, int level) {
    return findRows<Model>(FacilityId == facilityId && Level == level).first();
}

std::optional<Model> Model::getFacilityGradeModel(int64_t facilityId, int gradeId) {
    return findRows<Model>(FacilityId == facilityId && RequiredPiratesGradeId == gradeId)
        .orderByDescending(Level)
        .first();
}

// A grade that unlocks nothing itself falls back to lower ones: with levels only for grades 1 and
// 4, grade 3 gives the highest of grade 1. This needs grade ids that rise with the grades.
std::optional<Model> Model::getPrevReinforceLvFacilityGradeModel(int64_t facilityId, int gradeId) {
    return findRows<Model>(FacilityId == facilityId && RequiredPiratesGradeId <= gradeId)
        .orderByDescending(Level)
        .first();
}

std::string Model::getFacilityDescription(int64_t facilityId, int level) {
    const auto found = getFacilityLevelModel(facilityId, level);
    return found ? found->description.value() : "";
}

std::vector<Model> Model::getFacilityAllLevel(int64_t facilityId) {
    return findRows<Model>(FacilityId == facilityId).orderBy(Level).all();
}
