using System.Collections;
using Vorel.Animations;
using Vorel.Flow;

namespace Velmora;

/// <summary>Films four moving flowers, one above the other, into one picture. Each flower of the vine shows one strip of it.</summary>
public class ProgressionVineRenderer : Component
{
    /// <summary>The names are those of the clips.</summary>
    public enum eAnimationState { Blossom, Blooming1, Blooming2, Bloomed1, Bloomed2 }

    public static readonly Vector2 RENDER_TEXTURE_SCALE = new(256, 512);
    public static readonly Vector3 VIEWPORT_SIZE = new(200, 150, 1);
    const int Strips = 4;

    [Stored] public Node m_Blossom = null!, m_Blooming = null!, m_Bloomed1 = null!, m_Bloomed2 = null!;
    [Stored] public Camera? m_Camera;                                                      // off until a flower opens
    [Stored] public Material? m_BaseMaterial;
    [Stored] public float m_RenderTextureScaleModifier = 1;
    VorelAnimator? m_BlossomAnim, m_BloomingAnim, m_Bloomed1Anim, m_Bloomed2Anim;
    RenderTexture? m_Texture;
    Routine? m_Capture, m_ParentToScene;
    bool m_IsInitialized;

    protected override void OnCreated() => Initialize();

    void Initialize()
    {
        if (m_IsInitialized) return;
        m_IsInitialized = true;
        if (m_Camera != null && m_BaseMaterial != null)
        {
            m_Texture = RenderTexture.Borrow((int)(RENDER_TEXTURE_SCALE.X * m_RenderTextureScaleModifier),
                (int)(RENDER_TEXTURE_SCALE.Y * m_RenderTextureScaleModifier));
            RenderTexture.Clear(m_Texture, default);
            m_BaseMaterial = new Material(m_BaseMaterial);
            m_BaseMaterial.Picture = m_Texture;
            m_Camera.Target = m_Texture;
            m_Camera.IsFlat = true;
            m_Camera.Size = VIEWPORT_SIZE.Y * Strips;
            m_Camera.Aspect = VIEWPORT_SIZE.X / (VIEWPORT_SIZE.Y * Strips);
        }
        m_BlossomAnim = Rest(m_Blossom, eAnimationState.Blossom);
        m_BloomingAnim = Rest(m_Blooming, eAnimationState.Blossom);
        m_Bloomed1Anim = Rest(m_Bloomed1, eAnimationState.Bloomed1);
        m_Bloomed2Anim = Rest(m_Bloomed2, eAnimationState.Bloomed2);
    }

    static VorelAnimator? Rest(Node flower, eAnimationState state)
    {
        var animator = flower.Find<VorelAnimator>(inactive: true);
        if (animator == null) return null;
        animator.PlayAutomatically = false;
        animator.Play(state.ToString());
        return animator;
    }

    protected override void OnFirstFrame()
    {
        if (m_Texture != null) m_Capture = Run(Capture());
        m_ParentToScene = Run(ParentToScene());
    }

    // The second picture shows the flowers in their poses.
    IEnumerator Capture()
    {
        yield return Wait.EndOfFrame;
        m_Camera!.Render();
        yield return null;
        yield return Wait.EndOfFrame;
        m_Camera!.Render();
    }

    // The filmed flowers must not move with the vine.
    IEnumerator ParentToScene()
    {
        if (FlowManager.Current is not { } flow) yield break;
        while (flow.CurrentView == null) yield return null;
        Node.SetParent(flow.CurrentView.Node);
    }

    public float PlayBloomingAnimation(eAnimationState state)
    {
        m_Camera?.Enabled = true;
        if (m_BloomingAnim == null) return 0;
        m_BloomingAnim.Play(state.ToString());
        return m_BloomingAnim.GetAnimationClipLength(state.ToString());
    }

    /// <summary>The flower is open and moves no more: one more picture, and the camera rests.</summary>
    public void EndBlooming()
    {
        if (m_Camera is not { Enabled: true }) return;
        m_Camera.Enabled = false;
        m_Capture?.Stop();
        m_Capture = Run(Capture());
    }

    public void SetupTargetRenderer(eAnimationState state, MeshRenderer target, float textureScale)
    {
        Initialize();
        var (low, high) = state switch
        {
            eAnimationState.Blossom => (0, 0.25f),
            eAnimationState.Blooming1 or eAnimationState.Blooming2 => (0.25f, 0.5f),
            eAnimationState.Bloomed1 => (0.5f, 0.75f),
            eAnimationState.Bloomed2 => (0.75f, 1),
            _ => (0f, 0f),
        };
        if (target.Mesh == null || target.Mesh == Mesh.Quad) target.Mesh = Copy(Mesh.Quad);  // its own: the strip is written into it
        target.Mesh.SetUv(0, high == 0 ? new Vector2[4] : [new(0, low), new(0, high), new(1, high), new(1, low)]);
        target.Mesh.Changed(MeshPart.Uv);
        target.SharedMaterial = m_BaseMaterial;
        target.Node.LocalScale = VIEWPORT_SIZE * textureScale;
    }

    public void CleanupTargetRenderers(List<MeshRenderer> targets)
    {
        foreach (var target in targets)
        {
            if (target == null || target.Mesh == Mesh.Quad) continue;
            Destroy(target.Mesh);
            target.Mesh = null;
        }
    }

    protected override void OnDestroyed()
    {
        m_Capture?.Stop();
        m_ParentToScene?.Stop();
        if (m_Texture == null) return;
        Destroy(m_BaseMaterial);
        m_Camera?.Target = null;
        m_Texture.Return();
        m_Texture = null;
    }
}
