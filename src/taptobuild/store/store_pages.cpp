/*
 * Refreshes the cells made through addCell when the page comes to the foreground, passing over
 * references that have become empty.
 */
#include "taptobuild/store/store_pages.h"

void TapToBuild::StorePageBaseView::OnForeground() {
    for (const Ref<StorePageBaseCellView>& cell : cells_) {
        if (cell) cell->RefreshCell();
    }
}
