namespace Vorel.Gameplay.Stickers;

public enum StickerOnStageEvents { StickerRemoved, StickerLimitHit }

/// <summary>One layer of stickers on a stage; the first is in front.</summary>
public class StickerSheet(string sheetName)
{
    public string SheetName = sheetName;
    public readonly List<Sticker> Stickers = [];
}

/// <summary>Marks an object that was placed on the stage.</summary>
public class Sticker : Component
{
    [Stored] public string? m_SheetName;
    public string SheetName { get => string.IsNullOrEmpty(m_SheetName) ? StickerOnStageManager.DefaultSheetName : m_SheetName; set => m_SheetName = value; }
}
