using Vorel.UI.Components;

namespace Vorel.Gameplay.Stickers;

/// <summary>Handles the bin, the panels that move away while an item is held, and the screenshot of the finished stage.</summary>
public class StickerGameManager : Component
{
    [Stored] public Renderer? Background;
    [Stored] public Material? BackgroundMaterial;
    [Stored] public List<Collider> DeletionAreaColliders = [];
    [Stored] public HighlightableButton? DeleteButton;
    [Stored] public Camera? CreationCamera;
    [Stored] public List<UIPanel> UIPanels = [];

    public event Action? OnBeginStickerDrag;
    public event Action<Node>? OnStickerDrag;
    public event Action<Node>? OnEndStickerDrag;

    static StickerGameManager? s_instance;
    static StickerGameManager() => Statics.OnReset(() => s_instance = null);
    public static StickerGameManager? Instance => s_instance.IfExists() ?? (s_instance = Node.FindEverywhere<StickerGameManager>().FirstOrDefault());

    protected override void OnCreated() => s_instance = this;

    protected override void OnFirstFrame()
    {
        if (BackgroundMaterial != null && Background != null) Background.SharedMaterial = BackgroundMaterial;
    }

    protected override void OnDestroyed()
    {
        DeletionAreaColliders.Clear();
        UIPanels.Clear();
        Background = null;
        BackgroundMaterial = null;
        DeleteButton = null;
        CreationCamera = null;
        if (ReferenceEquals(s_instance, this)) s_instance = null;
    }

    public bool IsInDeletionArea(Vector3 touchPosition) =>
        DeletionAreaColliders.Exists(area => area != null && area.Bounds is var bounds && bounds.Contains(touchPosition with { Z = bounds.Center.Z }));

    public void BeginStickerDrag()
    {
        foreach (var panel in UIPanels)
            panel?.Hide();
        OnBeginStickerDrag?.Invoke();
    }

    public void StickerDrag(Node stickerContainer, Vector3 touchPosition)
    {
        HighlightBinButton(IsInDeletionArea(touchPosition));
        OnStickerDrag?.Invoke(stickerContainer);
    }

    public void EndStickerDrag(Node stickerContainer, Vector3 touchPosition)
    {
        if (IsInDeletionArea(touchPosition)) DeleteSticker(stickerContainer);
        EndStickerTap(stickerContainer, touchPosition);
        OnEndStickerDrag?.Invoke(stickerContainer);
    }

    public void EndStickerTap(Node stickerContainer, Vector3 touchPosition)
    {
        HighlightBinButton(false);
        foreach (var panel in UIPanels)
            panel?.Show();
    }

    public void DeleteSticker(Node stickerContainer) => StickerOnStageManager.Instance.RemoveSticker(stickerContainer);

    public void HighlightBinButton(bool highlight) => DeleteButton?.SetHighlight(highlight);

    public void LoadScene()
    {
        LoadCreationFromXML();
        LoadBackground();
    }

    public void LoadCreationFromXML()
    {
        if (StickerGameCreationData.CreationAsXML.Length > 0) StickerOnStageManager.Instance.XMLToCreation(StickerGameCreationData.CreationAsXML);
    }

    public void LoadBackground()
    {
        if (Background is { SharedMaterial: { } material } && material.Has("_MainTex"))
            Background.Material.Texture = StickerGameCreationData.BackgroundTexture;
    }

    public void SaveScene()
    {
        SaveCreationAsTexture();
        SaveCreationAsXML();
    }

    public void SaveCreationAsXML() => StickerGameCreationData.CreationAsXML = StickerOnStageManager.Instance.CreationToXML();

    public void SaveCreationAsTexture()
    {
        int height = CreationPersistencyManager.CreationBackgroundHeight, thumbnailHeight = (int)(height * CreationPersistencyManager.CreationThumbnailFactor);
        StickerGameCreationData.CreationAsTexture = RenderToTexture(CreationCamera, CreationPersistencyManager.WidthFor(height), height, false);
        StickerGameCreationData.CreationThumbnailAsTexture =
            RenderToTexture(CreationCamera, CreationPersistencyManager.WidthFor(thumbnailHeight), thumbnailHeight, true);
    }

    public Texture? RenderToTexture(Camera? camera, int width, int height, bool mipmap)
    {
        if (camera == null) return null;
        var target = RenderTexture.Rent(width, height);
        camera.Aspect = (float)width / height;
        camera.Target = target;
        camera.Render();
        camera.Target = null;
        Texture texture = new(width, height, mipmap);
        target.Pixels.CopyTo(texture.Pixels, 0);
        texture.MarkDirty();
        target.Return();
        return texture;
    }
}

public class HighlightableButton : UIButton
{
    public void SetHighlight(bool highlight) => SwitchSprite(highlight ? ButtonDownSpriteName : ButtonUpSpriteName);
}

public class StickerDeletionArea : Component;
