using VelMora.Extensions;

namespace Velmora;

public partial class CarouselItemManager
{
    static eCharacterId? s_lastSelectedCharacter;
    static CarouselItemManager() => Statics.OnReset(() => s_lastSelectedCharacter = null);

    /// <summary>The horse chosen last in this run; the first that is not locked when there is none.</summary>
    [System.Diagnostics.CodeAnalysis.AllowNull]
    public static eCharacterId LastSelectedCharacter
    {
        get => s_lastSelectedCharacter ??= eCharacterId.ALL.Find(it => !StoreExtensions.IsItemLocked(it)) ?? eCharacterId.LILY;
        set => s_lastSelectedCharacter = value;
    }
}
