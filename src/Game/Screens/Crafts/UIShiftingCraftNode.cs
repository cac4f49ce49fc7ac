using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// Fills with what the player puts in, once for each copy, and each copy lights a mark. What is taken out again drains it the same way.
/// </summary>
public sealed class UIShiftingCraftNode : Behaviour
{
    /// <summary>Copies a second; more the further it has to go.</summary>
    private const float LeastSpeed = 2.5f, Haste = 2;

    [Bind] public Picture texture = null!;
    [Bind] public Sprite gauge = null!;
    [Bind] public SceneObject GageHandle = null!;
    [Bind] public Label slotCount = null!;
    [Bind] public ClipPlayer[] slotEffects = [];
    [Bind] public SceneObject[] slotLightOnEffects = [];

    private ShiftingCraftRecipeExcelInfo? recipe;

    /// <summary>In copies.</summary>
    private float wanted, shown;
    private int lit;

    public void SetData(ShiftingCraftRecipeExcelInfo recipe)
    {
        this.recipe = recipe;
        UIService.SetParcelTexture(texture, null, recipe.CraftReward, out _);
        ResetNode();
    }

    public void ResetNode()
    {
        wanted = shown = 0;
        Show();
    }

    /// <summary>More than all marks is wasted, and not shown.</summary>
    public void PlayNodeAnimationDirecting(long totalFeedExp) =>
        wanted = recipe is { RequiredExpForEach: > 0 and var each } ? Math.Min((float)totalFeedExp / each, slotEffects.Length) : 0;

    protected override void Update()
    {
        if (shown == wanted)
            return;
        var left = wanted - shown;
        var step = (LeastSpeed + Haste * MathF.Abs(left)) * Time.UnscaledDelta;
        shown = MathF.Abs(left) <= step ? wanted : shown + MathF.CopySign(step, left);
        Show();
    }

    private void Show()
    {
        var whole = (int)shown;
        var share = whole == slotEffects.Length ? 1 : shown - whole;
        gauge.FillAmount = share;
        GageHandle.SetActive(share is > 0 and < 1);
        GageHandle.Transform.LocalEuler = new(0, 0, -360 * share);
        for (var i = lit; i < whole; i++)
            slotEffects[i].Play();
        lit = whole;
        for (var i = 0; i < slotLightOnEffects.Length; i++)
            slotLightOnEffects[i].SetActive(i < whole);
        slotCount.Text = string.Create(CultureInfo.InvariantCulture, $"x{whole * (recipe?.CraftReward.Amount ?? 0)}");
    }
}
