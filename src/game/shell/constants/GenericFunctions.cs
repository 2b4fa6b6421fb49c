using System.Collections;
using Vorel.Configurations;

namespace Velmora;

/// Small services that the whole game asks for.
public static partial class GenericFunctions
{
    /// A list of the general configuration, or the default when it has none under this key.
    public static IList? GetConfigurationArrayList(string key, IList? defaultValue) =>
        ConfigurationManager.IsInstanceNull ? defaultValue : ConfigurationManager.Instance.GetObjectValue(key, null) as IList ?? defaultValue;
}
