namespace Velmora;

/// <summary>The materials used by batches: one copy of each prop material, shared by all props that use it.</summary>
public abstract class BaseSceneryMaterialsManager<T, TUnit> : Component where T : BatchController<TUnit> where TUnit : class
{
    public const string LOW_END_SHADER_NAME = "Vorel Works/Unlit Transparent Cutout Color";

    public struct sBatchMaterial
    {
        public const string BATCH_MATERIAL_NAME = "{0}_BatchMaterial";

        readonly T m_BatchController;
        Material? m_SharedMaterialCopy;

        public readonly T Controller => m_BatchController;
        public readonly Material SharedMaterialCopy => m_SharedMaterialCopy!;

        public sBatchMaterial(T batchController, Material sourceSharedMaterial, bool disableBillboarding)
        {
            m_BatchController = batchController;
            m_SharedMaterialCopy = new Material(sourceSharedMaterial) { Name = string.Format(BATCH_MATERIAL_NAME, sourceSharedMaterial.Name) };
            if (disableBillboarding && Shader.Find(LOW_END_SHADER_NAME) is { } plain) m_SharedMaterialCopy.Shader = plain;
        }

        public void Clean()
        {
            if (m_SharedMaterialCopy != null) Destroy(m_SharedMaterialCopy);
            m_SharedMaterialCopy = null;
        }
    }

    readonly OrderedDictionary<Material, sBatchMaterial> m_CurrentBatchMaterials = [];

    public OrderedDictionary<Material, sBatchMaterial> BatchMaterials => m_CurrentBatchMaterials;

    public T? GetBatchController(Material sharedMaterial) => m_CurrentBatchMaterials.TryGetValue(sharedMaterial, out var known) ? known.Controller : null;

    public Material CreateMaterial(T batchController, Material originalMaterial, bool disableBillboarding)
    {
        var batchMaterial = new sBatchMaterial(batchController, originalMaterial, disableBillboarding);
        m_CurrentBatchMaterials[originalMaterial] = batchMaterial;
        return batchMaterial.SharedMaterialCopy;
    }

    public void ClearMaterials()
    {
        for (int i = 0; i < m_CurrentBatchMaterials.Count; i++)
        {
            var material = m_CurrentBatchMaterials.GetAt(i).Value;
            material.Clean();
        }
        m_CurrentBatchMaterials.Clear();
    }
}

public sealed class SceneryMaterialsManager : BaseSceneryMaterialsManager<BatchingAnchor, PropBatchController>;
