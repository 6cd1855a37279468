#pragma once

#include "publisher/records.h"

void describePhone(BaseData& record);  // what every report says of the phone and of the installed game
