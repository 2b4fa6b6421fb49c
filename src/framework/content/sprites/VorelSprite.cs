namespace Vorel.Sprites;

/// <summary>Shows one named picture of an atlas as a small mesh, tinted and faded through its vertex colours.
/// This file: what screens call. The other one: how the mesh and the material come about.</summary>
[Needs(typeof(MeshRenderer))]
public partial class VorelSprite : Component, IStored
{
    public const float DefaultDpi = 132, DefaultScreenScale = 1;
    const int NoId = -1;

    [Stored] public VorelSpriteAtlasData? _atlasData;
    [Stored] public Color _color = new(1, 1, 1, 1);
    [Stored] public float _alpha = 1;
    [Stored] public string? _currentSprite;
    [Stored] public bool UsingOriginalMaterial = true;

    /// <summary>An index from older data: a sprite that still has one is not built until it is stored anew, under its name.</summary>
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
            if (value.Same(_color)) return;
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

    /// <summary>The place of the shown picture in the atlas's list. Places outside it are ignored.</summary>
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
            if (_mesh?.Uv() == null) Build(true);
            return _mesh;
        }
    }

    public List<SpriteData> SpriteDataList => _atlasData == null ? [] : _atlasData.GetCurrentResolutionSpriteDatas();

    /// <summary>An unknown name shows the atlas's first picture.</summary>
    public virtual void SwitchSprite(string name) => SpriteId = GetSpriteIdFromName(name);

    public int GetSpriteIdFromName(string name) => _atlasData == null ? 0 : Math.Max(0, _atlasData.Sprites.IndexOf(name));

    /// <summary>Takes another atlas. Nothing changes on screen before the next picture is chosen.</summary>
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

    /// <summary>The screen's density against that of the design screen: it chooses the atlas's resolution.</summary>
    public static float ScreenScale
    {
        get => s_customScreenScale > 0 ? s_customScreenScale : Host.Dpi / DefaultDpi;
        set
        {
            if (value <= 0 || value == s_customScreenScale) return;
            s_customScreenScale = value;
            foreach (var sprite in Node.Everywhere<VorelSprite>()) sprite.Refresh(true);
        }
    }

    protected override void Foresee()
    {
        PreBuild();
        if (CurrentSpriteData?.Material is { Length: > 0 } path) Resources.Load<Material>(path);
    }

    protected override void OnCreated()
    {
        if (_mesh?.Uv() == null) Build(true);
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
