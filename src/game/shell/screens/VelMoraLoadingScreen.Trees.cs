using System.Collections;
using VelMora.Extensions;
using Vorel.Animations;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Sprites;

namespace Velmora;

/// <summary>The loading screen with a curtain of trees. From the main menu, the cameras and horses move toward it.</summary>
public partial class VelMoraLoadingScreen
{
    public const string CLOSE_ANIMATION_NAME = "StartAnim", OPEN_ANIMATION_NAME = "EndAnim";
    public const float CAMERA_ORTHOSIZE_LERP_TO = 450, MAIN_CAMERA_LERP_TO = -75, TREE_ANIM_SCALE = 1.05f, TREE_FADE_TIME = 0.5f;
    const float ShowDelay = 0.1f;

    [Stored] public string m_TreeLoadingScreenPath = "";
    [Stored] public Sound? m_TreeInSFX, m_TreeOutSFX;
    readonly Vector3 m_CharacterCameraLerpPosition = new(0, -248.63f, 180);
    readonly float m_CharacterLerpScaleFactor = 145;
    readonly List<MainMenuCharacterBehaviour> m_CharacterBehaviours = [];
    VorelAnimator? m_TreeLoadingAnimation;
    VorelSprite[] m_TreeSprites = [];
    Vector3 m_OriginalMainCameraPosition, m_OriginalCharacterCameraPosition;
    float m_OriginalMainCameraOrthoSize, m_CurrentClipLength;
    int m_TransitingObjects;

    static Camera? MainCamera => CameraManager.Current?.MainCamera;

    IEnumerator PrepareTrees()
    {
        m_WhiteLoadingScreen?.Node.Active = false;
        var loading = Resources.LoadAsync<Node>(m_TreeLoadingScreenPath);
        yield return loading;
        if (loading.Result is { } template && template.Get<VorelAnimator>() != null)
        {
            var curtain = Copy(template, Node);
            (curtain.LocalPosition, curtain.LocalScale) = (default, new(TREE_ANIM_SCALE, TREE_ANIM_SCALE, 1));
            curtain.SetLayer(Layers.IndexOf("UI"), includeChildren: true);
            m_TreeLoadingAnimation = curtain.Get<VorelAnimator>()!;
            m_TreeLoadingAnimation.PlayAutomatically = false;
            m_TreeSprites = curtain.FindAll<VorelSprite>(includeInactive: true);
            foreach (var tree in m_TreeSprites) tree.Alpha = 0;
            yield return Wait.Seconds(ShowDelay);
            base.StartShowSequence();
            yield break;
        }
        m_LoadingScreenType = eLoadingScreenType.WHITE;
        ShowWhite();
    }

    void DestroyTrees()
    {
        if (m_TreeLoadingAnimation != null) Destroy(m_TreeLoadingAnimation.Node);
        (m_TreeLoadingAnimation, m_TreeSprites) = (null, []);
    }

    void CloseTrees(VorelAnimator trees)
    {
        AudioManager.Instance.PlayUISFX(m_TreeInSFX);
        m_TransitingObjects = 2;
        if (MainCamera is { } camera) (m_OriginalMainCameraPosition, m_OriginalMainCameraOrthoSize) = (camera.Node.Position, camera.Size);
        m_CurrentClipLength = trees.GetAnimationClipLength(CLOSE_ANIMATION_NAME);
        trees.Play(CLOSE_ANIMATION_NAME);
        Run(FadeExtensions.FadeVorelSprites(m_TreeSprites, TREE_FADE_TIME, 1));
        StartCameraEffect(false, TryOnShown);
        Run(GenericFunctions.DelayedCallback(m_CurrentClipLength, TryOnShown));
    }

    void TryOnShown()
    {
        if (--m_TransitingObjects > 0) return;
        if (MainCamera is { } camera)
        {
            camera.Node.Position = m_OriginalMainCameraPosition;
            camera.Size = m_OriginalMainCameraOrthoSize;
        }
        OnShown();
    }

    void OpenTrees(VorelAnimator trees)
    {
        AudioManager.Instance.PlayUISFX(m_TreeOutSFX);
        m_TransitingObjects = 2;
        m_CurrentClipLength = trees.GetAnimationClipLength(OPEN_ANIMATION_NAME);
        trees.Play(OPEN_ANIMATION_NAME);
        Run(GenericFunctions.DelayedCallback(m_CurrentClipLength - TREE_FADE_TIME,
            () => Run(FadeExtensions.FadeVorelSprites(m_TreeSprites, TREE_FADE_TIME, 0))));
        StartCameraEffect(true, TryOnHidden);
        Run(GenericFunctions.DelayedCallback(m_CurrentClipLength, TryOnHidden));
    }

    void TryOnHidden()
    {
        if (--m_TransitingObjects <= 0) OnHidden();
    }

    /// <summary>Only the main menu has this zoom; any other screen completes at once.</summary>
    public void StartCameraEffect(bool playReverse, Action onCompleted)
    {
        var view = FlowManager.Current?.CurrentView;
        if (view?.Node.Find<MainMenuToLoadingZoom>() is not { } menu)
        {
            onCompleted();
            return;
        }
        float time = m_CurrentClipLength;
        view.Node.FindAll(m_CharacterBehaviours);
        menu.Zoom(!playReverse, time);
        if (menu.m_CharacterCamera is { Exists: true } characterCamera) ZoomHorses(characterCamera.Node, playReverse, time);
        if (MainCamera is not { } camera)
        {
            onCompleted();
            return;
        }
        var zoomedPosition = camera.Node.Position with { Y = MAIN_CAMERA_LERP_TO };
        (camera.Size, camera.Node.Position) = playReverse ? (CAMERA_ORTHOSIZE_LERP_TO, zoomedPosition) : (camera.Size, m_OriginalMainCameraPosition);
        Tween.Value(this, () => camera.Size, size => camera.Size = size,
            playReverse ? m_OriginalMainCameraOrthoSize : CAMERA_ORTHOSIZE_LERP_TO, time).With(Ease.Linear);
        Tween.Move(camera.Node, playReverse ? m_OriginalMainCameraPosition : zoomedPosition, time).With(Ease.Linear).OnComplete(onCompleted);
    }

    void ZoomHorses(Node characterCamera, bool playReverse, float time)
    {
        var target = m_CharacterCameraLerpPosition;
        if (playReverse)
        {
            (m_OriginalCharacterCameraPosition, characterCamera.Position) = (characterCamera.Position, m_CharacterCameraLerpPosition);
            target = m_OriginalCharacterCameraPosition;
        }
        Tween.Move(characterCamera, target, time).With(Ease.Linear);
        if (m_CharacterBehaviours.Count == 0) return;
        float factor = playReverse ? m_CharacterBehaviours[0].CameraDependentScaleFactor : m_CharacterLerpScaleFactor;
        if (playReverse) SetHorseScale(m_CharacterLerpScaleFactor);
        Tween.Value(this, () => m_CharacterBehaviours[0].CameraDependentScaleFactor, SetHorseScale, factor, time).With(Ease.Linear);
    }

    void SetHorseScale(float factor)
    {
        foreach (var horse in m_CharacterBehaviours)
            horse?.CameraDependentScaleFactor = factor;
    }
}
