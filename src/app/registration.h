#pragma once

class Context;
class INavigation;
class ISensorHost;

/// Hands the managers the factories of all that the system can make. Configurations name a factory by its
/// position in its list, so none may ever move.
void registerFactories(Context& context, ISensorHost& sensorHost, const INavigation& navigation);
