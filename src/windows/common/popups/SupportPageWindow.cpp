#include "windows/common/popups/SupportPageWindow.h"

#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"

DESCRIBE(SupportPageWindow) {
  type.Base<QevWindow>();
  FIELDS(body, view);
}

void SupportPageWindow::Open(const std::string& page) {
  QevWindow::Open();
  Get<Panel>()->title = Words::Key("SUPPORT_" + page + "_TITLE");
  body->text = Words::Key("SUPPORT_" + page);
  view->SetOffset(0);
}
