using Engine;
using Vorel.Extensions;

namespace Velmora;

/// Rows are laid all the time: each id becomes an item's name only once.
static class AssetNames
{
    static readonly Dictionary<string, string> names = [];

    static AssetNames() => Statics.OnReset(names.Clear);

    public static string Of(string id) => names.TryGetValue(id, out string? name) ? name : names[id] = id.EnumToAssetName();
}
