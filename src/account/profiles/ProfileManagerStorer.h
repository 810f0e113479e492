#pragma once
#include "cloud/profiles/ProfileManagerStorer.h"

namespace Veltrix::AccountServices::Profiles {
// Keeps the profiles of this device in the accounts' file
class ProfileManagerStorer : public Tamboro::Profiles::Storage::ProfileManagerStorer {
public:
    using Tamboro::Profiles::Storage::ProfileManagerStorer::ProfileManagerStorer;
};
}
