// What a product costs, on a label. A store that opens late corrects what stands there until then.
#pragma once

#include "monetization/iap_service.h"
#include "ui/controls/ui_label.h"

void showPrice(UiLabel& label, std::shared_ptr<ScriptableIapItem> product);
