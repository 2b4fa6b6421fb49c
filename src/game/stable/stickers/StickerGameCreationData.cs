using Vorel.Patterns.Observer;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Vorel.Gameplay.Stickers;

/// <summary>The stage being edited. Setting a texture destroys the previous one.</summary>
public static class StickerGameCreationData
{
    static Texture? background, creation, thumbnail;
    static StickerGameCreationData() => Statics.OnReset(() =>
    {
        background = creation = thumbnail = null;
        CreationAsXML = "";
    });

    public static Texture? BackgroundTexture { get => background; set => Replace(ref background, value); }
    public static Texture? CreationAsTexture { get => creation; set => Replace(ref creation, value); }
    public static Texture? CreationThumbnailAsTexture { get => thumbnail; set => Replace(ref thumbnail, value); }
    public static string CreationAsXML { get; set; } = "";

    static void Replace(ref Texture? current, Texture? next)
    {
        if (current != null && !ReferenceEquals(current, next)) EngineObject.Destroy(current);
        current = next;
    }

    public static void Clear() => BackgroundTexture = CreationAsTexture = CreationThumbnailAsTexture = null;

    public static bool LoadDataFromLastCreationSlot()
    {
        int slot = CreationPersistencyManager.GetLastCreationSlot();
        if (slot == CreationPersistencyManager.MaximumCreations) return false;
        LoadData(slot);
        return true;
    }

    public static void LoadData(int creationId)
    {
        BackgroundTexture = CreationPersistencyManager.GetCreationBackgroundTexture2D(creationId);
        CreationAsTexture = CreationPersistencyManager.GetCreationThumbnailTexture2D(creationId);
        CreationAsXML = CreationPersistencyManager.GetCreationXML(creationId);
    }

    public static void SaveData(int creationId)
    {
        CreationPersistencyManager.SaveCreationBackgroundToDisk(creationId, BackgroundTexture);
        CreationPersistencyManager.SaveCreationThumbnailToDisk(creationId, CreationThumbnailAsTexture);
        CreationPersistencyManager.SaveCreationXMLToDisk(creationId, CreationAsXML);
    }

    /// <summary>If all slots are taken, either the oldest is replaced or nothing is saved.</summary>
    public static bool SaveDataInFirstEmptyCreationSlot(bool removeOlderIfFull)
    {
        if (CreationPersistencyManager.GetFirstEmptyCreationSlot() == CreationPersistencyManager.MaximumCreations)
        {
            if (!removeOlderIfFull) return false;
            CreationPersistencyManager.DeleteCreationToDisk(0);
        }
        SaveData(CreationPersistencyManager.GetFirstEmptyCreationSlot());
        return true;
    }
}

public enum StickerExampleButtonId { SaveStickers, LoadStickers, DeleteStickers, ChooseTexture }

/// <summary>Four buttons for trying out a stage.</summary>
public class StickerGameModuleExample : Observer
{
    [Stored] public List<Texture> Textures = [];

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        LoadScene();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Textures.Clear();
        StickerGameCreationData.Clear();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is not UIButton button || args is not ButtonComponentState.ButtonFire) return;
        switch ((StickerExampleButtonId)button.UIButtonID)
        {
            case StickerExampleButtonId.SaveStickers: SaveScene(); break;
            case StickerExampleButtonId.LoadStickers: LoadScene(); break;
            case StickerExampleButtonId.DeleteStickers: ClearScene(); break;
            case StickerExampleButtonId.ChooseTexture: ChooseTexture(); break;
        }
    }

    public void LoadScene()
    {
        ClearScene();
        StickerGameCreationData.LoadDataFromLastCreationSlot();
        StickerGameManager.Instance?.LoadScene();
    }

    public void SaveScene()
    {
        StickerGameManager.Instance?.SaveScene();
        StickerGameCreationData.SaveDataInFirstEmptyCreationSlot(true);
    }

    public void ClearScene()
    {
        StickerGameCreationData.Clear();
        StickerOnStageManager.Instance.RemoveAllStickers();
        StickerGameManager.Instance?.LoadBackground();
    }

    public void ChooseTexture()
    {
        if (Textures.Count == 0) return;
        var chosen = Textures[Rng.Range(0, Textures.Count)];
        Texture copy = new(chosen.Width, chosen.Height);
        chosen.Pixels.CopyTo(copy.Pixels, 0);
        copy.MarkDirty();
        StickerGameCreationData.BackgroundTexture = copy;
        StickerGameManager.Instance?.LoadBackground();
    }
}
