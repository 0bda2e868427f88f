/*
 * Gives each newly constructed item its own id, with or without a path.
 */
#include "data/items/GenericItemData.h"

#include "engine/base/guid.h"

DESCRIBE(GenericItemData) { FIELDS(id, objPath); }

GenericItemData::GenericItemData() : id(NewGuid()) {}

GenericItemData::GenericItemData(std::string path) : id(NewGuid()), objPath(std::move(path)) {}
