/*
 * Shows a single portrait that can be dragged and zoomed within limits. SetData reads the limits
 * and the centre from the tables and loads the portrait; Update then turns wheel and touches into
 * calls of Place, which does all the moving and clamping. Until a portrait has arrived, Update
 * does nothing. Beside this runs a clock of idle time that hides the buttons, and a routine that
 * glides a shrunken student back to the centre.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// Only the student, as large as one likes: dragged, zoomed by two fingers or the wheel. The buttons go when nothing is touched.
/// </summary>
public sealed class UICharacterVisualMode : UIBase
{
    /// <summary>
    /// Seconds without touch until the buttons go, scale per wheel unit, and interface units per
    /// second on the way back.
    /// </summary>
    private const float IdleSeconds = 10, WheelStep = 0.1f, GlideSpeed = 1600;

    [Bind] public Picture backgroundTexture = null!;
    [Bind] public Widget PortraitOffsetWidget = null!;
    [Bind] public SceneObject PortraitPos = null!;
    [Bind] public ZorvButton resetButton = null!, ShowButton = null!, HideButton = null!;
    [Bind(Optional = true)] public SceneObject? resetDisableButton;
    [Bind] public SceneObject controls = null!;
    public float zoomSpeed = 0.002f;

    private PortraitSpineCharacter? spineCharacter;
    private long characterUniqueId;
    private float minSize = 0.5f, maxSize = 2, defaultSize = 1, elapsedTime;
    private Vector2 center;
    /// <summary>
    /// isGliding is also the stop signal: clearing it ends the running routine. isHiddenByPlayer
    /// remembers a deliberate hiding, which a touch must not undo.
    /// </summary>
    private bool isGliding, isHiddenByPlayer;

    protected override void OnCreate()
    {
        base.OnCreate();
        resetButton.onClick.Add(OnClickReset);
        ShowButton.onClick.Add(() => ShowControls(true));
        HideButton.onClick.Add(() => ShowControls(false));
    }

    public void SetData(CharacterObject? character)
    {
        if (character == null)
            return;
        // Defaults are restored before the lookup, so a student without a row doesn't inherit the
        // limits of the one shown before.
        isGliding = false;
        center = default;
        minSize = 0.5f;
        maxSize = 2;
        defaultSize = 1;
        if (DataManager.Need<CharacterData>().TryGetIllustCoordinate(character.UniqueId, out var place))
        {
            minSize = place.MinScale;
            maxSize = place.MaxScale;
            defaultSize = place.DefaultScale;
            center = new Vector2(place.CharacterBodyCenterX, place.CharacterBodyCenterY);
        }
        UIService.SetCharacterDetailBackgroundTexture(backgroundTexture, character.CharacterExcel.CollectionBGTexturePath);
        ShowControls(true);
        // The portrait is already there, so only its place and size are reset.
        if (characterUniqueId == character.UniqueId && spineCharacter != null)
        {
            OnClickReset();
            return;
        }
        // The local copy stays with this load, while the field moves on with later calls; the
        // callback tells by comparing them whether it is late.
        var wanted = characterUniqueId = character.UniqueId;
        Utility.DestroyAllChild(PortraitPos.Transform);
        spineCharacter = null;
        UIService.LoadPortraitSpineCharacterAsync(wanted, PortraitPos, PortraitOffsetWidget, portrait =>
        {
            if (portrait == null)
                return;
            // Destroyed if the screen is gone, another student is wanted, or an earlier load for
            // the same student has already delivered.
            if (this == null || wanted != characterUniqueId || spineCharacter != null)
            {
                Destroy(portrait.SceneObject);
                return;
            }
            spineCharacter = portrait;
            portrait.PlayUIDefaultAnimation();
            // Placing needs the portrait, so the start position can be set only now.
            OnClickReset();
        }, true, false);
    }

    private void ShowControls(bool isShown)
    {
        // Either button counts as a touch: the idle clock starts over and the right set of buttons
        // appears at once.
        isHiddenByPlayer = !isShown;
        ShowButtons(true);
    }

    /// <summary>A touch brings back what went by itself; of buttons that the player has hidden, only the one that shows them.</summary>
    private void ShowButtons(bool isTouched)
    {
        // Unscaled time, so a slowed or halted game doesn't delay it. At 9.9 seconds a frame of
        // 0.2 gives 10.1 and both sets go; before that, an untouched frame changes nothing.
        elapsedTime = isTouched ? 0 : elapsedTime + Time.UnscaledDelta;
        if (!isTouched && elapsedTime < IdleSeconds)
            return;
        controls.SetActive(isTouched && !isHiddenByPlayer);
        Utility.SetActive(ShowButton, isTouched && isHiddenByPlayer);
    }

    public void OnClickReset()
    {
        isGliding = false;
        if (spineCharacter == null)
            return;
        Place(center, defaultSize);
    }

    /// <summary>
    /// Like At, usable only while a portrait is present; callers check that first.
    /// </summary>
    private float Scale => spineCharacter!.Transform.LocalScale.X;

    private Vector2 At => new(spineCharacter!.Transform.LocalPosition.X, spineCharacter.Transform.LocalPosition.Y);

    /// <summary>Some of her always stays on the screen.</summary>
    private void Place(Vector2 at, float scale)
    {
        // The scale is held between the limits and the position within half a standard screen of
        // the centre. With a width of 1000 and centre 0, x stays from -500 to 500.
        scale = Math.Clamp(scale, minSize, maxSize);
        var reach = InterfaceRoot.StandardSize / 2;
        at = Vector2.Clamp(at, center - reach, center + reach);
        spineCharacter!.Transform.LocalPosition = new Vector3(at, spineCharacter.Transform.LocalPosition.Z);
        spineCharacter.Transform.LocalScale = new Vector3(scale);
        // The scale may be compared exactly because a reset passes defaultSize itself. The
        // position gets a tolerance of 0.00001 units.
        var isAtDefault = scale == defaultSize && Vector2.DistanceSquared(at, center) < 1e-10f;
        Utility.SetActive(resetButton, !isAtDefault);
        if (resetDisableButton != null)
            resetDisableButton.SetActive(isAtDefault);
    }

    public void OnlyEditorZoomInOut(float direct) => Place(At, Scale + direct * WheelStep);

    protected override void Update()
    {
        if (spineCharacter == null)
            return;
        if (Input.Wheel != 0)
            OnlyEditorZoomInOut(Input.Wheel);
        var touches = Input.Touches;
        ShowButtons(touches.Count > 0);
        // Converts pixels to interface units: a standard width of 2000 on a screen of 1000 pixels
        // gives 2. The lower bound of 1 prevents a division by zero.
        var unit = InterfaceRoot.StandardSize.X / Math.Max(1, Screen.Width);
        if (touches.Count == 2)
        {
            // Position less Delta is where a finger was a frame ago. If the gap grows from 400 to
            // 450, the scale rises by 50 * 0.002 = 0.1.
            var (now, before) = (Vector2.Distance(touches[0].Position, touches[1].Position),
                Vector2.Distance(touches[0].Position - touches[0].Delta, touches[1].Position - touches[1].Delta));
            Place(At, Scale + (now - before) * zoomSpeed);
            // Checked as a finger lifts from a pinch that left her smaller than the default. The
            // flag keeps a second routine from starting beside the first.
            if (touches.Any(static touch => touch.Phase == TouchPhase.Ended) && Scale < defaultSize && !isGliding)
                StartRoutine(CoGlideBack());
        }
        else if (touches is [{ Phase: TouchPhase.Moved } finger] && !isGliding)
        {
            Place(At + finger.Delta * unit, Scale);
        }
    }

    /// <summary>
    /// Moves by GlideSpeed per second and keeps the current scale, so a zoom during the glide
    /// survives. The last step lands on the centre itself, which lets the exact comparison end the
    /// loop.
    /// </summary>
    private IEnumerator CoGlideBack()
    {
        isGliding = true;
        while (isGliding && spineCharacter != null && At != center)
        {
            var way = center - At;
            var step = GlideSpeed * Time.UnscaledDelta;
            Place(way.Length() <= step ? center : At + Vector2.Normalize(way) * step, Scale);
            yield return null;
        }
        isGliding = false;
    }

    public override void Sample() => SetData(SampleAccount.Fill().CharacterInventory.All.First());
}
