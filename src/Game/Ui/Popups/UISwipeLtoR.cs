using System.Collections;

namespace Zorv.Ui;

/// <summary>Sweeps the leader of the running battle across the screen, from left to right, and closes by itself.</summary>
public sealed class UISwipeLtoR : UIBase
{
    public Material? stencilMaterial;
    [Bind] public SceneObject parent = null!;
    [Bind] public TimelineDirector director = null!;

    /// <summary>The student is drawn directly above this.</summary>
    [Bind(Optional = true)] public Widget? band;

    private Material? instMaterial;
    private PortraitSpineCharacter? spine;

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        ChangeSpineMaterial();
    }

    private void ChangeSpineMaterial()
    {
        var leader = TaskManager.IsAlive ? TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle?.PlayerGroup?.Leader : null;
        if (leader is ICombatant { CharacterId: > 0 and var id } && DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row))
            SetPortrait(row.SpineResourceName);
    }

    internal void SetPortrait(string spineResourceName)
    {
        spine = Utility.InstanceWithLoad<PortraitSpineCharacter>(spineResourceName, parent.Transform);
        if (spine == null)
            return;
        if (stencilMaterial != null && spine.GetComponentInChildren<SkeletonRenderer>(includeInactive: true) is SkeletonRenderer renderer)
            renderer.Material = instMaterial ??= stencilMaterial.Copy();
        // The student only passes by.
        if (spine.GetComponentInChildren<TouchArea>(includeInactive: true) is TouchArea area)
            area.SceneObject.SetActive(false);
        if (band != null && spine.GetComponent<UIViewRenderQueueOrder>() is UIViewRenderQueueOrder order)
            order.TargetWidget = band;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (spine != null)
        {
            spine.SceneObject.SetActive(true);
            spine.PlayUIDefaultAnimation();
        }
        director.Play();
    }

    /// <summary>Also when there is nothing to play, or when it was hidden in its middle.</summary>
    protected override void Update()
    {
        if (director.State == DirectorState.Stopped)
            UIManager.Instance.Close(this);
    }

    /// <summary>Its closing isn't waited for.</summary>
    public override void OnClosed()
    {
        if (spine != null)
            Destroy(spine.SceneObject);
        spine = null;
    }

    public override void Sample() => SetPortrait("UIs/03_Scenario/02_Character/CharacterSpine_Ren");
}
