#include "data/resources/QevResourcesCollection.h"

DESCRIBE(QevResourcesCollection) { FIELDS(type, quantity) }
