using Engine.Canvases;
using Vorel.Audio;
using Vorel.Debugging;
using Vorel.VorelNetwork.Hub.Services;

namespace Vorel.VorelNetwork.Hub;

/// <summary>The panel that portrait layouts shrink.</summary>
public sealed class UIContentContainer : Component
{
    [Stored] public Node? m_PanelTransform, m_BlurbTransform;

    public void AdjustPanelHeight(float heightChange) => ChangeHeight(m_PanelTransform, heightChange);
    public void AdjustBlurbPosition(float heightChange) => ChangeHeight(m_BlurbTransform, heightChange);

    static void ChangeHeight(Node? node, float heightChange)
    {
        if (node?.Rect is { } rect) rect.ExtraSize += new Vector2(0, heightChange);
    }
}

/// <summary>The "ad" label, on a background that fits its length.</summary>
public sealed class UILocalizedAdText : Component
{
    public const float REFERENCE_STRING_LENGTH = 2, REFERENCE_FILL_WIDTH = 12;

    [Stored] public Label? m_AdText;
    [Stored] public Image? m_AdTextColorFill;
    Vector2 m_RectLength, initialOffset;

    protected override void OnCreated()
    {
        if (m_AdTextColorFill?.Node.Rect is { } rect) (m_RectLength, initialOffset) = (rect.ExtraSize, rect.AnchorOffset);
    }

    public void Show(bool isShown) => m_AdTextColorFill?.Node.Active = isShown;

    /// <summary>Grows to the left; the right edge stays in place.</summary>
    public void UpdateAdText()
    {
        if (m_AdText == null || m_AdTextColorFill?.Node.Rect is not { } rect) return;
        float extraWidth = m_AdText.Text.Length / REFERENCE_STRING_LENGTH * REFERENCE_FILL_WIDTH;
        rect.ExtraSize = m_RectLength + new Vector2(extraWidth, 0);
        rect.AnchorOffset = initialOffset - new Vector2(extraWidth * (1 - rect.Pivot.X), 0);
    }
}

public sealed class UIResizeScrollRect : Component
{
    const float BottomEdge = -275;

    [Stored] public Node? m_ScrollRect;

    protected override void OnFirstFrame()
    {
        if (Node.Parent is not { Children.Length: > 1 } || m_ScrollRect?.Rect is not { } rect) return;
        float top = rect.AnchorOffset.Y + rect.ExtraSize.Y * (1 - rect.Pivot.Y), bottom = rect.AnchorOffset.Y - rect.ExtraSize.Y * rect.Pivot.Y;
        rect.ExtraSize = rect.ExtraSize with { Y = top - BottomEdge };
        rect.AnchorOffset += new Vector2(0, (BottomEdge - bottom) * (1 - rect.Pivot.Y));
    }
}

/// <summary>Runs a shine effect over a button from time to time.</summary>
public sealed class UIShineEffect : Component
{
    const float Interval = 3, MaxOffset = 1.5f;
    static readonly Property s_location = "_ShineLocation", s_width = "_ShineWidth";

    [Stored] public Renderer? m_Renderer;
    [Stored] public float m_ShiningTime = 0.5f, m_ShineLocation = 0.2f, m_ShineWidth = 0.2f;

    protected override void OnCreated()
    {
        if (m_Renderer == null) return;
        m_Renderer.Material.Set(s_location, m_ShineLocation);
        m_Renderer.Material.Set(s_width, m_ShineWidth);
    }

    protected override void OnFirstFrame() => Run(Shine());

    IEnumerator Shine()
    {
        while (m_Renderer != null)
        {
            yield return Wait.Seconds(Interval);
            for (float time = 0; time <= m_ShiningTime && m_Renderer != null;)
            {
                time += Time.Delta;
                m_Renderer.Material.Set(s_location, MaxOffset * Math.Clamp(time / m_ShiningTime, 0, 1));
                yield return null;
            }
        }
    }
}

public sealed class UIImageAlpha : Component
{
    const float AlphaTolerance = 1 / 255f;

    [Stored] public Graphic? m_TargetImage;
    [Stored] public float m_StartAlpha, m_EndAlpha = 1, m_Speed = 3;
    Color m_StartColor = new(1, 1, 1);

    protected override void OnCreated() => StoreStartColor();
    protected override void OnDisabled() => m_TargetImage?.Color = m_StartColor;

    void StoreStartColor()
    {
        if (m_TargetImage != null) m_StartColor = m_TargetImage.Color;
    }

    public void StartFadeIn()
    {
        StoreStartColor();
        Run(Fade());
    }

    // Each step covers a share of the remaining distance, so the last bit is added at once.
    IEnumerator Fade()
    {
        float alpha = m_StartAlpha;
        while (m_TargetImage != null)
        {
            m_TargetImage.Color = m_StartColor with { A = alpha };
            if (alpha >= m_EndAlpha) yield break;
            yield return null;
            alpha += (m_EndAlpha - alpha) * Math.Clamp(MathF.Sin(Time.Delta / m_Speed), 0, 1);
            if (m_EndAlpha - alpha < AlphaTolerance) alpha = m_EndAlpha;
        }
    }
}

public sealed class UIScreen : Component
{
    [Stored] public VideoPlayer? m_VideoPlayer;
    [Stored] public Image? m_Image;
    public VideoPlayer? VidePlayer => m_VideoPlayer;
}

public sealed class PlayerScreenLoader : Component
{
    [Stored] public UIScreen? m_CurrentScreen;
    public UIScreen? PlayableScreen => m_CurrentScreen;
}

/// <summary>Plays a video ad on the page's screen.</summary>
public sealed class VorelNetworkVideoPlayer : Component
{
    [Stored] public Node? m_Content;
    [Stored] public PlayerScreenLoader? m_Screen;

    VorelNetworkHubAdService.CachedAd? m_CachedAd;

    /// <summary>Raised once, when the video fails or, unless it loops, ends.</summary>
    public event Action? Ended;

    public VideoPlayer Player => m_Screen?.PlayableScreen?.VidePlayer ?? throw new InvalidOperationException("The template's screen has no video player.");

    protected override void OnCreated()
    {
        if (m_CachedAd == null) m_Content?.Active = false;
    }

    public void ShowVideoAd(VorelNetworkHubAdService.CachedAd? cachedAd, bool loops = true)
    {
        var player = Player;
        if (cachedAd?.Video is not { } video)
        {
            Devorel.LogError("No video or ad available");
            return;
        }
        m_CachedAd = cachedAd;
        m_Content?.Active = true;
        player.Video = video.Content;
        player.Loops = loops;
        if (AudioManager.Current is { VideoAudioSource: { } sound } audio)
        {
            sound.IsMute = audio.IsMusicMuted;
            player.SoundOutput = sound;
        }
        player.Prepared += OnPrepareCompleted;
        player.Failed += _ => End();
        if (!loops) player.Ended += End;
        player.Prepare();
    }

    void End()
    {
        var ended = Ended;
        Ended = null;
        ended?.Invoke();
    }

    void OnPrepareCompleted()
    {
        var player = Player;
        player.Prepared -= OnPrepareCompleted;
        player.Play();
        if (player.Texture != null) m_Screen!.PlayableScreen!.m_Image?.Sprite = GraphicExtensions.SpriteFromTexture(player.Texture);
    }

    public void StopVideoPlayback() => Player.Stop();

    public void ClosePlayer()
    {
        StopVideoPlayback();
        m_Content?.Active = false;
    }
}
