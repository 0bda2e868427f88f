/*
 * Turns a named layer and an order within it into the single number kept in the view of the same
 * object.
 */
#include "core/utils/SortingRenderLayerChanger.h"

#include "engine/base/log.h"
#include "engine/render/view.h"

DESCRIBE(SortingRenderLayerChanger) {
  type.Base<Component>();
  FIELDS(sortingLayer, orderInLayer);
}

void SortingRenderLayerChanger::UpdateLayerOptions() {
  constexpr std::string_view LAYERS[] = {"Background", "Default", "Foreground"};
  constexpr int PLACES = 1 << 16;  // in one layer
  auto layer = std::find(std::begin(LAYERS), std::end(LAYERS), sortingLayer);
  if (layer == std::end(LAYERS)) return Log::Error("[ERROR] There is no sorting layer {0}", sortingLayer);
  // Default starts at 0, so Background with order 5 gives -65531. Layers stay apart while orders
  // differ by less than 65536.
  if (View* view = Get<View>()) view->order = int(layer - LAYERS - 1) * PLACES + orderInLayer;
}
