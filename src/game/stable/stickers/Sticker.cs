namespace Vorel.Gameplay.Stickers;

public enum StickerOnStageEvents { StickerRemoved, StickerLimitHit }

/// <summary>One layer of things on a stage. The first lies in front.</summary>
public class StickerSheet(string sheetName)
{
    public string SheetName = sheetName;
    public readonly List<Sticker> Stickers = [];
}

/// <summary>Marks a thing that was put on the stage.</summary>
public class Sticker : Component
{
    [Stored] public string? m_SheetName;
    public string SheetName { get => string.IsNullOrEmpty(m_SheetName) ? StickerOnStageManager.DefaultSheetName : m_SheetName; set => m_SheetName = value; }
}
