#pragma once

#include "db/master/MstPiratesGrade.h"
#include "db/models/Rows.h"

// The grades that places in the arena's ranking give.
class MstPiratesGradeModel : public masterdb9::MstPiratesGrade {
public:
    using MstPiratesGrade::MstPiratesGrade;

    static std::vector<MstPiratesGradeModel> getAllPiratesGradeModel() {
        return findRows<MstPiratesGradeModel>().all();
    }
};
