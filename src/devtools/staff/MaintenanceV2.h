#pragma once
#include "devtools/Panel.h"

// The staff's first page: on which server somebody works, whether he may change anything there, and on whom.
namespace MaintenanceV2 {
std::vector<Panel::Row> Rows();
void SetPreviewMode(bool preview);
void SetWriteMode(bool write);
void SetLastUser(const std::string& id);
}  // namespace MaintenanceV2
