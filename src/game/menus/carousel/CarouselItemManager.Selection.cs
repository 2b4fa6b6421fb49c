using VelMora.Extensions;

namespace Velmora;

public partial class CarouselItemManager
{
    static eCharacterId? s_lastSelectedCharacter;
    static CarouselItemManager() => Statics.OnReset(() => s_lastSelectedCharacter = null);

    /// <summary>The horse selected last since the game was started; by default the first one that is not locked.</summary>
    [System.Diagnostics.CodeAnalysis.AllowNull]
    public static eCharacterId LastSelectedCharacter
    {
        get => s_lastSelectedCharacter ??= eCharacterId.ALL.Find(it => !StoreExtensions.IsItemLocked(it)) ?? eCharacterId.LILY;
        set => s_lastSelectedCharacter = value;
    }
}
