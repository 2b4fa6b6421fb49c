using System.Collections;
using Vorel.Animations;
using Vorel.Flow;

namespace Velmora;

/// <summary>Renders four animated flowers, one above the other, into one texture. Each flower of the vine shows one strip of it.</summary>
public class ProgressionVineRenderer : Component
{
    /// <summary>Named like the animation clips.</summary>
    public enum eAnimationState { Blossom, Blooming1, Blooming2, Bloomed1, Bloomed2 }

    public static readonly Vector2 RENDER_TEXTURE_SCALE = new(256, 512);
    public static readonly Vector3 VIEWPORT_SIZE = new(200, 150, 1);
    const int StripCount = 4;

    [Stored] public Node m_Blossom = null!, m_Blooming = null!, m_Bloomed1 = null!, m_Bloomed2 = null!;
    [Stored] public Camera? m_Camera;                                                      // disabled until a flower opens
    [Stored] public Material? m_BaseMaterial;
    [Stored] public float m_RenderTextureScaleModifier = 1;
    VorelAnimator? m_BlossomAnim, m_BloomingAnim, m_Bloomed1Anim, m_Bloomed2Anim;
    RenderTexture? m_Texture;
    Coroutine? m_Capture, m_ParentToScene;
    bool m_IsInitialized;

    protected override void OnCreated() => Initialize();

    void Initialize()
    {
        if (m_IsInitialized) return;
        m_IsInitialized = true;
        if (m_Camera != null && m_BaseMaterial != null)
        {
            m_Texture = RenderTexture.Rent((int)(RENDER_TEXTURE_SCALE.X * m_RenderTextureScaleModifier),
                (int)(RENDER_TEXTURE_SCALE.Y * m_RenderTextureScaleModifier));
            RenderTexture.Clear(m_Texture, default);
            m_BaseMaterial = new Material(m_BaseMaterial);
            m_BaseMaterial.Texture = m_Texture;
            m_Camera.Target = m_Texture;
            m_Camera.IsOrthographic = true;
            m_Camera.Size = VIEWPORT_SIZE.Y * StripCount;
            m_Camera.Aspect = VIEWPORT_SIZE.X / (VIEWPORT_SIZE.Y * StripCount);
        }
        m_BlossomAnim = SetUpAnimator(m_Blossom, eAnimationState.Blossom);
        m_BloomingAnim = SetUpAnimator(m_Blooming, eAnimationState.Blossom);
        m_Bloomed1Anim = SetUpAnimator(m_Bloomed1, eAnimationState.Bloomed1);
        m_Bloomed2Anim = SetUpAnimator(m_Bloomed2, eAnimationState.Bloomed2);
    }

    static VorelAnimator? SetUpAnimator(Node flower, eAnimationState state)
    {
        var animator = flower.Find<VorelAnimator>(includeInactive: true);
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

    // Renders twice, as only the second image shows the flowers in their poses.
    IEnumerator Capture()
    {
        yield return Wait.EndOfFrame;
        m_Camera!.Render();
        yield return null;
        yield return Wait.EndOfFrame;
        m_Camera!.Render();
    }

    // Moves the rendered flowers out of the vine, so that they do not move with it.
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

    /// <summary>Called when the flower is open: renders it one last time and turns the camera off.</summary>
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
        if (target.Mesh == null || target.Mesh == Mesh.Quad) target.Mesh = Copy(Mesh.Quad);  // own copy, as its UVs are changed
        target.Mesh.SetUv(0, high == 0 ? new Vector2[4] : [new(0, low), new(0, high), new(1, high), new(1, low)]);
        target.Mesh.MarkDirty(MeshAttributes.Uv);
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
