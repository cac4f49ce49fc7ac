/*
 * Loads textures and character portraits and puts them in place when they arrive, next to a few
 * lookups in the scene tree. The callback loaders return before the result is there, while the
 * methods that return IEnumerator must be run as routines. Portrait calls by character id first
 * pick a resource name from the character's row, then go on to the overload that takes a name.
 * Preloading for the detail screen gathers addresses from several tables and waits for all of them
 * while input is held.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>Pictures and portraits that arrive later, and small helpers for the scene.</summary>
public static partial class UIService
{
    // Textures.

    public static void LoadTexture(string address, Picture? texture) => ResourceService.LoadAsync<Texture>(address, loaded =>
    {
        // The picture is tested on arrival and not at the call, so a null picture still starts a
        // load.
        if (texture != null)
            texture.Texture = loaded;
    }, ".png");

    /// <summary>
    /// Everything but SR and SSR counts as R, N included. The enum's own name goes into the
    /// address, so renaming a member changes which file is asked for.
    /// </summary>
    private static string Grade(Rarity rarity) => rarity is Rarity.SR or Rarity.SSR ? $"{rarity}" : "R";

    /// <summary>
    /// A character of rarity SR gives "Gacha/Img_Gacha_Char_SR_Resume" below the image folder; any
    /// type other than Character takes the "TSA" picture.
    /// </summary>
    public static void LoadRarityIconCharacter(ParcelType type, Rarity rarity, Picture? texture) =>
        LoadTexture($"{ImageFolder}Gacha/Img_Gacha_{(type == ParcelType.Character ? "Char" : "TSA")}_{Grade(rarity)}_Resume", texture);

    public static void LoadRarityIconTSS_SSR(Picture? texture) => LoadTexture(ImageFolder + "Gacha/Img_Gacha_TSA_SSR_Resume", texture);

    public static void LoadRarityIconEquipment_SSR(Picture? texture) =>
        LoadTexture(ImageFolder + "Gacha/Img_Gacha_Weapon_SSR_Resume", texture);

    /// <summary>
    /// Here N has a picture of its own, "Growth_Bg", instead of sharing that of R.
    /// </summary>
    public static void LoadRarityGradeBG(Rarity rarity, Picture? texture) =>
        LoadTexture(ImageFolder + "BG/" + (rarity == Rarity.N ? "Growth_Bg" : $"Gacha_BG_{rarity}"), texture);

    /// <summary>Ends when the texture is in its place.</summary>
    public static IEnumerator LoadTextureAsync(Picture? texture, string path)
    {
        if (texture == null)
            yield break;
        var load = new Answer<Texture?>(done => ResourceService.LoadAsync(path, done));
        yield return load;
        // Tested a second time because the routine has been waiting since the first test.
        if (texture != null)
            texture.Texture = load.Value;
    }

    public static void SerTextureByMediaService(Picture? uiTexture, string? fileName, string errorFileName)
    {
        if (uiTexture == null)
            return;
        // Clears the old picture first, so that it does not stay visible during the load. An empty
        // file name goes straight to the error picture; a named file that yields null causes a
        // second load for it. If that fails too, the texture stays null.
        uiTexture.Texture = null;
        if (string.IsNullOrEmpty(fileName))
            MediaService.LoadAsyncScenarioBG(errorFileName, Show);
        else
            MediaService.LoadAsyncScenarioBG(fileName, texture =>
            {
                if (texture == null)
                    MediaService.LoadAsyncScenarioBG(errorFileName, Show);
                else
                    Show(texture);
            });

        void Show(Texture? texture)
        {
            if (uiTexture != null)
                uiTexture.Texture = texture;
        }
    }

    public static void SetScenarioBG(Picture? uiTexture, string fileName)
    {
        // A failed load leaves the current texture as it is, unlike SerTextureByMediaService,
        // which clears it beforehand.
        if (uiTexture != null && MediaService.LoadSyncScenarioBG(fileName) is Texture texture)
            uiTexture.Texture = texture;
    }

    // Portraits. Every call is answered, with null when there is no portrait.

    public static void LoadPortraitSpineCharacterAsync(long characterId, SceneObject parent, Widget? renderOrder,
        Action<PortraitSpineCharacter?>? callback, bool useDiorama, bool useForConversed) =>
        LoadPortraitSpineCharacterAsyncWithClip(characterId, "00", parent, renderOrder, callback, useDiorama, useForConversed);

    public static void LoadPortraitSpineCharacterAsyncWithClip(long characterId, string clipName, SceneObject parent, Widget? renderOrder,
        Action<PortraitSpineCharacter?>? callback, bool useDiorama, bool useForConversed)
    {
        // An unknown character and one without a resource name are answered at once with null, so
        // callers must expect the callback to run before this method returns.
        if (!DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row) || row.SpineResourceName == "")
            callback?.Invoke(null);
        else
            LoadPortraitSpineCharacterAsyncWithClip(PortraitName(row, useDiorama, useForConversed), clipName, parent, renderOrder,
                callback);
    }

    /// <summary>
    /// The form conversion name comes first, then the diorama, then the plain one. An empty name
    /// falls through: with both flags set and no conversion name, the diorama is used.
    /// </summary>
    private static string PortraitName(CharacterExcel row, bool useDiorama, bool useForConversed) =>
        useForConversed && row.SpineResourceNameDioramaForFormConversion is { Length: > 0 } conversed ? conversed
        : useDiorama && row.SpineResourceNameDiorama is { Length: > 0 } diorama ? diorama
        : row.SpineResourceName;

    public static void LoadPortraitSpineCharacterAsyncWithClip(string resName, string clipName, SceneObject parent, Widget? renderOrder,
        Action<PortraitSpineCharacter?>? callback) =>
        Utility.InstanceWithLoadAsync<PortraitSpineCharacter>(resName, parent.Transform, portrait =>
        {
            if (portrait == null)
            {
                callback?.Invoke(null);
                return;
            }
            // A clip can be waited for if the portrait is active and has it; the render order is
            // then set through WaitForAnimation. Otherwise it is set immediately.
            if (portrait.SceneObject.ActiveInHierarchy && portrait.HasClip(clipName))
            {
                portrait.PlayTalkAnimation(clipName);
                portrait.WaitForAnimation(clipName, SetOrder);
            }
            else
            {
                SetOrder();
            }
            // Does not wait for the clip, so the receiver may get the portrait before its render
            // order is set.
            callback?.Invoke(portrait);

            void SetOrder()
            {
                if (renderOrder != null && portrait != null
                    && portrait.GetComponent<UIViewRenderQueueOrder>() is UIViewRenderQueueOrder order)
                    order.TargetWidget = renderOrder;
            }
        });

    // The character detail screen needs all of this when it opens.

    public static void PreLoadResourceUseCharacterDetailUI(long uniqueId, Action? callback = null)
    {
        // The routine runs on the manager, not on the calling screen. For an unknown id there is
        // nothing to load and the callback runs directly.
        if (DataManager.Need<CharacterData>().TryGetCharacterData(uniqueId, out var row))
            UIManager.Instance.StartRoutine(co_PreLoadResourceUseCharacterDetailUI(row, callback));
        else
            callback?.Invoke();
    }

    public static IEnumerator co_PreLoadResourceUseCharacterDetailUI(CharacterExcel charExcel, Action? callback)
    {
        // Input is held until the last load has been waited for. The block ends before the
        // callback, which therefore runs with this hold released.
        using (InputProtecter.Hold(InputLayer.Temp1))
        {
            // The spread runs the query here, so each Answer is created once and before the first
            // wait; the loop below then waits on these same objects. Their values are not read,
            // since the aim is to have the resources loaded.
            Answer<Texture?>[] textures = [.. DetailTextures(charExcel).Select(static address =>
                new Answer<Texture?>(done => ResourceService.LoadAsync(address, done)))];
            yield return new Answer<PortraitSpineCharacter?>(done =>
                ResourceService.LoadAsync(PortraitName(charExcel, true, false), done));
            foreach (var texture in textures)
                yield return texture;
        }
        callback?.Invoke();
    }

    private static IEnumerable<string> DetailTextures(CharacterExcel row)
    {
        yield return row.CollectionBGTexturePath;
        // Recipes may be absent, hence Get with a test where the other tables use Need.
        // Ingredients without an item row are skipped.
        if (DataManager.Get<RecipeData>() is RecipeData recipes && recipes.TryGetRecipeIngredientExcel(row.CombineRecipeId, out var recipe))
            for (var i = 0; i < recipe.IngredientIdLength; i++)
                if (DataManager.Need<ItemData>().TryGetData(recipe.IngredientId(i), out var item))
                    yield return item.Icon;
        var skills = DataManager.Need<CharacterData>().GetCharacterSkillListData(row.Id, 0, 0, false);
        if (skills.IsEmpty)
            yield break;
        // The group name is compared before the skill table is asked, so "EmptySkill" causes no
        // lookup. Groups with no row add no icon.
        foreach (var group in new[] { skills.ExSkillGroupId(0), skills.PublicSkillGroupId(0), skills.PassiveSkillGroupId(0),
            skills.ExtraPassiveSkillGroupId(0) })
            if (group != "EmptySkill" && DataManager.Need<SkillData>().GetData(group, 1) is { IsEmpty: false } skill)
                yield return skill.IconName;
    }

    // The scene.

    /// <summary>Where the interface shows what `worldCam` sees at a point.</summary>
    public static Vector3 WorldToUIPoint(Vector3 worldPos, Camera? worldCam) => worldCam == null ? default
        : UIManager.Instance.DummyCamera.ScreenToWorld(
            worldCam.WorldToScreen(worldPos) with { Z = UIManager.Instance.Transform.LocalPosition.Z });

    /// <summary>The names above `tr`, from the root down, before the given path.</summary>
    public static string GetTransformPathFromRoot(Transform tr, string strPath)
    {
        // Starts at the parent, so the name of `tr` itself is left out: for Root/Panel/Item and
        // the path "Icon" the result is "Root/Panel/Icon".
        for (var above = tr.Parent; above is not null; above = above.Parent)
            strPath = $"{above.Name}/{strPath}";
        return strPath;
    }

    /// <summary>Looked for only while `target` is empty.</summary>
    public static T? GetComponentInChildren<T>(Component component, ref T? target) where T : Component =>
        target != null ? target : target = component.GetComponentInChildren<T>(includeInactive: true);

    /// <summary>
    /// Looks at one path instead of searching all children. A failed lookup leaves `target` null,
    /// so the next call tries again.
    /// </summary>
    public static T? GetComponentInChildren<T>(Component component, ref T? target, string pathRelativeTo) where T : Component =>
        target != null ? target : target = component.Transform.Find(pathRelativeTo)?.GetComponent<T>();
}
