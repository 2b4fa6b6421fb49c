namespace Vorel.Sprites;

public partial class VorelSprite
{
    Mesh? _mesh;
    protected SpriteData? CurrentSpriteData;
    protected string? CurrentMaterialPath;
    protected Material? CurrentMaterial;

    public AtlasDataResolution? Resolution => _resolution ??= GetResolution(false);

    /// <summary>Returns the highest resolution covered by the screen's density whose sprite and material exist, else the last one.</summary>
    public AtlasDataResolution? GetResolution(bool getDefaultResolution)
    {
        if (_atlasData == null || _atlasData.Resolutions.Count == 0) return null;
        var resolutions = _atlasData.Resolutions;
        var selected = resolutions[^1];
        if (getDefaultResolution || resolutions.Count == 1) return selected;
        float screenScale = ScreenScale;
        for (int i = resolutions.Count - 1; i >= 0; i--)
        {
            if (!AtlasDataExists(resolutions[i])) continue;
            if (screenScale < resolutions[i].Scale) break;
            selected = resolutions[i];
        }
        return selected;
    }

    public bool AtlasDataExists(AtlasDataResolution? resolution) =>
        resolution != null && _currentSprite != null && resolution.SpriteDataList.Keys.Contains(_currentSprite)
        && resolution.SpriteDataList.VorelSpriteDictionaryData.GetValueOrDefault(_currentSprite)?.Material is { Length: > 0 } path
        && DoesMaterialExsitForResolution(path);

    public bool DoesMaterialExsitForResolution(string path) => Resources.Load<Material>(path) != null;

    protected virtual void Build(bool checkForOriginalMaterial)
    {
        if (_spriteId != NoId) return;
        PreBuild();
        if (CurrentSpriteData?.Vertices is not { } vertices) return;

        if (_mesh == null)
        {
            _mesh = new();
            MeshRenderer.Mesh = _mesh;
        }
        else if (_mesh.Positions.Length != vertices.Length) _mesh.Clear();

        // shared with the atlas: never write to these arrays
        _mesh.Positions = vertices;
        _mesh.SetUv(0, CurrentSpriteData.Uvs ?? []);
        _mesh.Indices = CurrentSpriteData.Indices;
        if (_useVertexColor && _mesh.Colors?.Length != vertices.Length) _mesh.Colors = new Color32[vertices.Length];
        FillColors();
        _mesh.MarkDirty(MeshAttributes.All);

        if (checkForOriginalMaterial) CheckForOriginalMaterial();
        UpdateMaterial();
    }

    protected virtual void PreBuild()
    {
        CurrentSpriteData = null;
        if (_atlasData == null) return;
        if (_atlasData.SpriteCount > 0 && (_currentSprite == null || !_atlasData.Sprites.Contains(_currentSprite)))
        {
            if (!string.IsNullOrEmpty(_currentSprite)) Log.Error($"{Node.Name}: {_atlasData.Name} has no sprite \"{_currentSprite}\"");
            _currentSprite = _atlasData.Sprites[0];
        }
        if (_currentSprite != null) CurrentSpriteData = Resolution?.SpriteDataList.VorelSpriteDictionaryData.GetValueOrDefault(_currentSprite);
    }

    public Material? GetMaterial(string? path)
    {
        if (path != CurrentMaterialPath)
        {
            CurrentMaterialPath = path;
            CurrentMaterial = path == null ? null : Resources.Load<Material>(path);
            if (CurrentMaterial == null) Log.Warning($"Could not load material at path {path} error is that there is none");
        }
        return CurrentMaterial;
    }

    public bool IsUsingOriginalMaterial
    {
        get
        {
            CheckForOriginalMaterial();
            return UsingOriginalMaterial;
        }
    }

    public void CheckForOriginalMaterial() => UsingOriginalMaterial = IsCurrentMaterialOriginal();

    /// <summary>Returns whether the renderer uses the material of the atlas, not one set by the game.
    /// No material counts as the atlas's own.</summary>
    protected virtual bool IsCurrentMaterialOriginal()
    {
        if (_atlasData == null || _currentSprite == null || MeshRenderer.SharedMaterial is not { } shared) return true;
        var sprites = GetResolution(true)?.SpriteDataList.VorelSpriteDictionaryData;
        return shared == GetMaterial(sprites?.GetValueOrDefault(_currentSprite)?.Material);
    }

    protected virtual void UpdateMaterial()
    {
        var atlasMaterial = GetMaterial(CurrentSpriteData?.Material);
        var shared = MeshRenderer.SharedMaterial;
        if (shared == atlasMaterial) return;
        if (shared == null || UsingOriginalMaterial) MeshRenderer.SharedMaterial = atlasMaterial;
        else if (atlasMaterial != null && shared.Texture != atlasMaterial.Texture)
            MeshRenderer.Material.Texture = atlasMaterial.Texture;
    }

    protected virtual void UpdateColors()
    {
        if (_mesh?.Colors == null) return;
        FillColors();
        _mesh.MarkDirty(MeshAttributes.Colors);
    }

    void FillColors()
    {
        if (_mesh?.Colors is { } colors) Array.Fill(colors, _color);
    }

    protected virtual void SetAlpha(float alpha)
    {
        _color.A = alpha;
        UpdateColors();
    }

    protected virtual void Clean()
    {
        DestroyNow(_mesh);
        _mesh = null;
        MeshRenderer.Mesh = null;
        MeshRenderer.SharedMaterial = null;
        _resolution = null;
    }

    public virtual void Unload(bool resourceUnload)
    {
        AtlasData = null;
        if (resourceUnload && CurrentMaterial != null) Resources.Unload(CurrentMaterial);
        CurrentMaterial = null;
        CurrentMaterialPath = null;
        CurrentSpriteData = null;
        _resolution = null;
    }
}
