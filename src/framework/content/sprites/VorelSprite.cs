namespace Vorel.Sprites;

/// <summary>Shows one named sprite of an atlas as a small mesh, tinted and faded through its vertex colors.
/// This file has the public API; the other one builds the mesh and the material.</summary>
[Requires(typeof(MeshRenderer))]
public partial class VorelSprite : Component, IStored
{
    public const float DefaultDpi = 132, DefaultScreenScale = 1;
    const int NoId = -1;

    [Stored] public VorelSpriteAtlasData? _atlasData;
    [Stored] public Color _color = new(1, 1, 1, 1);
    [Stored] public float _alpha = 1;
    [Stored] public string? _currentSprite;
    [Stored] public bool UsingOriginalMaterial = true;

    /// <summary>Index from an older format: a sprite that still has one is not built until it is stored again by name.</summary>
    [Stored] public int _spriteId = NoId;

    static float s_customScreenScale = -1;
    AtlasDataResolution? _resolution;
    MeshRenderer? _meshRenderer;
    bool _useVertexColor = true;

    static VorelSprite() => Statics.OnReset(() => s_customScreenScale = -1);

    public MeshRenderer MeshRenderer => _meshRenderer ??= Node.Get<MeshRenderer>()!;

    public Color Color
    {
        get => _color;
        set
        {
            if (value.AlmostEquals(_color)) return;
            _color = value;
            _alpha = value.A;
            SetAlpha(value.A);
            UpdateColors();
        }
    }

    public float Alpha
    {
        get => _alpha;
        set
        {
            _alpha = value;
            SetAlpha(value);
        }
    }

    public string? CurrentSprite
    {
        get => _currentSprite;
        set
        {
            if (value == _currentSprite) return;
            _currentSprite = value;
            Refresh(false);
        }
    }

    /// <summary>Index of the current sprite in the atlas. Setting an invalid index has no effect.</summary>
    public int SpriteId
    {
        get => _atlasData == null ? NoId : Math.Clamp(_atlasData.Sprites.IndexOf(_currentSprite!), 0, Math.Max(0, _atlasData.SpriteCount - 1));
        set
        {
            if (_atlasData != null && value >= 0 && value < _atlasData.SpriteCount) CurrentSprite = _atlasData.Sprites[value];
        }
    }

    public VorelSpriteAtlasData? AtlasData
    {
        get => _atlasData;
        set
        {
            if (value != _atlasData)
            {
                _atlasData = value;
                _resolution = null;
            }
            Build(true);
        }
    }

    public bool UseVertexColor
    {
        get => _useVertexColor;
        set
        {
            if (value == _useVertexColor) return;
            _useVertexColor = value;
            Clean();
            Build(true);
        }
    }

    public Mesh? SpriteMesh
    {
        get
        {
            if (_mesh?.GetUv() == null) Build(true);
            return _mesh;
        }
    }

    public List<SpriteData> SpriteDataList => _atlasData == null ? [] : _atlasData.GetCurrentResolutionSpriteDatas();

    /// <summary>An unknown name selects the first sprite of the atlas.</summary>
    public virtual void SwitchSprite(string name) => SpriteId = GetSpriteIdFromName(name);

    public int GetSpriteIdFromName(string name) => _atlasData == null ? 0 : Math.Max(0, _atlasData.Sprites.IndexOf(name));

    /// <summary>Changes the atlas. Nothing changes on screen until the next sprite is selected.</summary>
    public virtual void SwitchCollection(VorelSpriteAtlasData? newAtlas)
    {
        if (newAtlas == _atlasData) return;
        _atlasData = newAtlas;
        _currentSprite = null;
        _resolution = null;
        _spriteId = NoId;
    }

    public void SwitchCollectionAndSprite(VorelSpriteAtlasData? newAtlas, int newSpriteId)
    {
        SwitchCollection(newAtlas);
        SpriteId = newSpriteId;
    }

    public void SwitchCollectionAndSprite(VorelSpriteAtlasData? newAtlas, string newSpriteName)
    {
        SwitchCollection(newAtlas);
        SpriteId = GetSpriteIdFromName(newSpriteName);
    }

    public virtual void Refresh(bool checkForOriginalMaterial)
    {
        _resolution = null;
        Build(checkForOriginalMaterial);
    }

    public void Rebuild()
    {
        Clean();
        Build(true);
        UsingOriginalMaterial = true;
    }

    /// <summary>Screen density relative to the reference screen. Selects the resolution of the atlas.</summary>
    public static float ScreenScale
    {
        get => s_customScreenScale > 0 ? s_customScreenScale : Host.Dpi / DefaultDpi;
        set
        {
            if (value <= 0 || value == s_customScreenScale) return;
            s_customScreenScale = value;
            foreach (var sprite in Node.FindEverywhere<VorelSprite>()) sprite.Refresh(true);
        }
    }

    protected override void Preload()
    {
        PreBuild();
        if (CurrentSpriteData?.Material is { Length: > 0 } path) Resources.Load<Material>(path);
    }

    protected override void OnCreated()
    {
        if (_mesh?.GetUv() == null) Build(true);
    }

    protected override void OnDestroyed()
    {
        _mesh = null;
        _atlasData = null;
        CurrentSpriteData = null;
        CurrentMaterial = null;
        CurrentMaterialPath = null;
        _resolution = null;
    }

    public virtual void BeforeStore()
    {
        if (_spriteId < 0 || _atlasData == null || string.IsNullOrEmpty(_atlasData.CreatedVersion)) return;
        if (_spriteId >= _atlasData.SpriteCount || _atlasData.GetSpriteDataByIndex(_spriteId).Name is not { } name) return;
        _currentSprite = name;
        _spriteId = NoId;
    }

    public virtual void AfterLoad() { }
}
