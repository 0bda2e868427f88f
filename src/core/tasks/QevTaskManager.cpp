/*
 * Adds one rule to the general task manager: both kinds of statue task need a source of the
 * sculptor type.
 */
#include "core/tasks/QevTaskManager.h"

#include "engine/base/log.h"

DESCRIBE(QevTaskManager) { type.Base<TaskManager>(); }

bool QevTaskManager::IsTaskIntegrityOK(AbstractEntity* source, AbstractEntity*, const Veltrin::TaskManaging::Task& task,
                                       std::string& error) {
  if (task.type != TaskTypes::PRECONFIGURE_STATUE && task.type != TaskTypes::BUILDING_STATUE) return true;
  // Looked up by name, so this code needs no header of that building. If the type is not
  // registered, statue tasks are refused.
  const Type* sculptor = Type::Find("Sculptor");  // a building, known to the city
  if (source && sculptor && source->GetType().Is(*sculptor)) return true;
  error = Log::Fill("The task is of type {0} but the source {1} isn't an sculptor building",
                    {EnumName(task.type), source ? source->object->name : "None"});
  return false;
}
