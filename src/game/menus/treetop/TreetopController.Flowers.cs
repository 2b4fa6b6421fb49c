// Maps the parts of the tree to the flowers of each horse.
using System.Collections;
using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Types;

namespace Velmora;

public partial class TreetopController
{
    /// <summary>One place on a branch: a bud until the flower is won.</summary>
    [Record]
    public class TreeComponent
    {
        [Stored] public Node? m_Cluster, m_Flower, m_Bud, m_Portrait;

        public void SetCluster(Node cluster) => m_Cluster = cluster;
        public void SetFlower(Node flower) => m_Flower = flower;
        public void SetBud(Node bud) => m_Bud = bud;
        public Vector3 FlowerPosition => m_Flower != null ? m_Flower.Position : default;

        public void SetBloomState(bool isBloomed)
        {
            m_Cluster?.Active = isBloomed;
            m_Flower?.Active = isBloomed;
            m_Bud?.Active = !isBloomed;
        }
    }

    const float FlowerTime = 1.15f, FlowerArcHeight = 0.9f, FlowerLandingTime = 0.8f, CameraZoom = 0.4f, CameraPan = 0.35f, CameraReturnTime = 0.45f;

    /// <summary>Position and scale of the flower where it opens, in front of the tree.</summary>
    [Stored] public Vector3 m_FlowerStart;
    [Stored] public float m_FlowerStartScale = 1;
    [Stored] public Particles? m_FlowerLandingParticles;
    [Stored] public Camera? m_Camera;
    [Stored] public Sound? m_FlowerFlightSFX, m_FlowerLandingSFX;

    TreeComponent? NewFlower => PayoffController.PayoffCharacter is { } horse && PayoffController.PayoffAchievement is not null
        && m_CharacterTreeComponents.TryGetValue(horse, out var flowers)
        && flowers.TryGetValue(CustomAchievementManager.Instance.GetNbRewardsEarned(horse), out var flower) ? flower : null;

    Vector3 flowerPosition, flowerScale;

    /// <summary>Keeps the new flower's place empty until it lands there.</summary>
    public void HideNewFlower()
    {
        if (NewFlower?.m_Flower is not { Exists: true } flower) return;
        (flowerPosition, flowerScale) = (flower.LocalPosition, flower.LocalScale);
        flower.Active = false;
    }

    /// <summary>Shows the new flower where it opened, behind the large bloom that will fade out.</summary>
    public void ShowNewFlower()
    {
        if (NewFlower?.m_Flower is not { Exists: true } flower) return;
        (flower.Position, flower.LocalScale, flower.Active) = (m_FlowerStart, flowerScale * m_FlowerStartScale, true);
    }

    /// <summary>Flies the new flower to its branch. Returns where it will appear on the screen, or null without a new flower.</summary>
    public Vector3? LandNewFlower(Action onLanded)
    {
        if (NewFlower is not { m_Flower.Exists: true } component || m_Camera == null)
        {
            onLanded();
            return null;
        }
        (component.m_Flower.LocalPosition, component.m_Flower.LocalScale) = (flowerPosition, flowerScale);
        var (camera, startPosition) = (m_Camera.Node, m_Camera.Node.Position);
        var offset = component.FlowerPosition - startPosition;
        var closePosition = startPosition + offset * CameraZoom + new Vector3(offset.X, offset.Y, 0) * CameraPan;
        camera.Position = closePosition;
        var screenPosition = m_Camera.WorldToScreen(component.FlowerPosition);
        camera.Position = startPosition;
        Run(FlyToBranch(component, camera, closePosition, onLanded));
        return screenPosition;
    }

    IEnumerator FlyToBranch(TreeComponent component, Node camera, Vector3 closePosition, Action onLanded)
    {
        var flower = component.m_Flower!;
        var startPosition = camera.Position;
        var (branchPosition, originalScale, angles) = (flower.LocalPosition, flower.LocalScale, flower.LocalAngles);
        AudioManager.Instance.PlaySFX(m_FlowerFlightSFX);
        for (float t = 0; t < 1; t += Time.Delta / FlowerTime)
        {
            float progress = t * t * (3 - 2 * t);
            camera.Position = Vector3.Lerp(startPosition, closePosition, progress);
            flower.LocalPosition = branchPosition;                                         // the branch may sway meanwhile
            flower.Position = Vector3.Lerp(m_FlowerStart, flower.Position, progress) + new Vector3(0, FlowerArcHeight * MathF.Sin(progress * MathF.PI), 0);
            flower.LocalScale = originalScale * Maths.Lerp(m_FlowerStartScale, 1, progress);
            flower.LocalAngles = angles with { Z = angles.Z + 360 * (1 - progress) };
            yield return null;
        }
        flower.LocalPosition = branchPosition;
        flower.LocalScale = originalScale;
        flower.LocalAngles = angles;
        AudioManager.Instance.PlaySFX(m_FlowerLandingSFX);
        if (m_FlowerLandingParticles != null)
        {
            m_FlowerLandingParticles.Node.Position = flower.Position;
            m_FlowerLandingParticles.Play();
        }
        Tween.Punch(flower, originalScale * 0.9f, FlowerLandingTime, scale: true, swings: 4);
        if (component.m_Portrait is { Exists: true } portrait) Tween.Punch(portrait, new(0.4f), FlowerLandingTime, scale: true, swings: 4);
        yield return Wait.Seconds(FlowerLandingTime);
        onLanded();
        yield return Tween.Move(camera, startPosition, CameraReturnTime).With(Ease.InOutQuad);
    }

    public class AchievementTreeComponentPair : SerializableKeyValuePair<int, TreeComponent>;
    public class CharacterTreeComponentPair : SerializableKeyValuePair<string, AchievementTreeComponentDictionary>;
    public class CharacterTreeComponentDictionary : TextKeyedDictionary<AchievementTreeComponentDictionary, CharacterTreeComponentPair>;

    /// <summary>Flowers are numbered from 1. A duplicate number is increased by its index in the list.</summary>
    public class AchievementTreeComponentDictionary : EditableSerializableDictionary<int, TreeComponent, AchievementTreeComponentPair>
    {
        public override void OnAfterDeserialize()
        {
            _dictionary.Clear();
            for (int i = 0; i < KeyValuePairList.Count; i++)
            {
                int key = KeyValuePairList[i].Key;
                if (_dictionary.ContainsKey(key)) key += i;
                while (_dictionary.ContainsKey(key)) key++;
                _dictionary.Add(key, KeyValuePairList[i].Value);
            }
        }
    }
}

public class PositionDataPair : SerializableKeyValuePair<string, List<Vector3>>;
public class PositionDataDictionary : TextKeyedDictionary<List<Vector3>, PositionDataPair>;
