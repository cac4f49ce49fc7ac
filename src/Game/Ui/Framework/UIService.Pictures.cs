/*
 * Turns enum values, table rows and file names into the sprite and texture names that the screens
 * show. Sprite setters mostly end in SetUISprite, which ignores an empty name; texture setters
 * mostly end in SetUITexture, which hands Picture.Load a name along with that of an error picture.
 * Character portraits go through SetPortrait and LoadAnew instead. SetParcelTexture sits on top:
 * it picks a setter by the parcel's type and looks up the row it needs in DataManager. No state is
 * kept here, and a null sprite or picture is let pass, so screens needn't check what they have.
 */
namespace Zorv.Ui;

/// <summary>The names of the art: every kind of thing has its sprite or its texture, and a picture for when that is missing.</summary>
public static partial class UIService
{
    /// <summary>
    /// The folders end with a slash, so that a file name can follow directly; the constants below
    /// and the setters rely on it.
    /// </summary>
    private const string CommonFolder = "UIs/01_Common/", TacticFolder = "UIs/02_Tactics/", ImageFolder = "UIs/00_Images/";

    /// <summary>
    /// Items and ID card backgrounds fall back on this one too, so another picture here changes all
    /// three.
    /// </summary>
    private const string EquipmentError = CommonFolder + "02_Equipment/Equipment_Icon_Error";
    private const string MaterialError = CommonFolder + "03_NonEquipment/Material_Icon_Error";
    private const string GoodsError = CommonFolder + "26_ShopContent/Goods_Icon_Error";
    /// <summary>
    /// Serves arena ranks and raid tiers. For a raid tier below 1 it is the picture asked for, not
    /// just the fallback.
    /// </summary>
    private const string ArenaRankError = CommonFolder + "18_PVPArena/Icon_Rank_dummy";
    /// <summary>
    /// Kept without the "_Small" ending, which Small adds when the small portrait is wanted, so the
    /// art needs this picture under both names.
    /// </summary>
    private const string PortraitError = CommonFolder + "01_Character/Student_Portrait_Error";

    /// <summary>
    /// An empty name changes nothing: the sprite keeps the picture and size it had. That is also
    /// what the "" of an unmatched enum value comes to in the setters below.
    /// </summary>
    public static void SetUISprite(Sprite? sprite, string sprName, bool makePixelPerfect = false)
    {
        if (sprite == null || string.IsNullOrEmpty(sprName))
            return;
        sprite.SpriteName = sprName;
        // The size is taken after the name is set, since it has to be that of the new picture.
        if (makePixelPerfect)
            sprite.TakeNaturalSize();
    }

    /// <summary>
    /// Unlike with sprites, a null or empty name is still passed on, as "", together with the error
    /// picture's name. What is shown then is up to Picture.Load.
    /// </summary>
    public static void SetUITexture(Picture? uiTexture, string? fileName, string errorFileName)
    {
        if (uiTexture != null)
            uiTexture.Load(fileName ?? "", errorFileName, null);
    }

    // Sprites.

    public static void SetCardRarityBgSprite(Sprite? sprite, Rarity rarity) => SetUISprite(sprite, $"Card_Item_Bg_{rarity}");

    /// <summary>
    /// The enum member's own name becomes part of the sprite's name, here as in the setters around
    /// it. Renaming a member therefore asks for a different sprite, and the compiler won't notice.
    /// </summary>
    public static void SetCardRarityIconSprite(Sprite? sprite, Rarity rarity) => SetUISprite(sprite, $"Icon_{rarity}");

    public static void SetCharacterWeaponTypeBgSprite(Sprite? sprite, Rarity rarity) => SetUISprite(sprite, $"Card_Tag_Bg_{rarity}");

    public static void SetCharacterWeaponTypeSprite(Sprite? sprite, WeaponType type) =>
        SetUISprite(sprite, $"Student_Icon_WeaponType_{type}");

    public static void SetCharacterTacticRoleSprite(Sprite? sprite, TacticRole role)
    {
        SetTacticRoleIcon(role, sprite);
        // SetTacticRoleIcon doesn't set Enabled, so a sprite that was hidden before has to be
        // switched on here.
        if (sprite != null)
            sprite.Enabled = true;
    }

    public static void SetTacticRoleIcon(TacticRole role, Sprite? sprite) => SetUISprite(sprite, $"Common_Icon_{role}");

    public static void SetTacticRange(TacticRange range, Sprite? sprite) => SetUISprite(sprite, $"ImgFont_{range}");

    /// <summary>
    /// The names are written out because TSS has the prefix "ImageFont_" where the others have
    /// "ImgFont_", so one pattern wouldn't fit. Another type gives "", and SetUISprite then returns
    /// before it changes name or size. The closing true asks for the picture's natural size.
    /// </summary>
    public static void SetSquadIconSprite(Sprite? sprite, SquadType type) => SetUISprite(sprite, type switch
    {
        SquadType.Main => "ImgFont_Main",
        SquadType.Support => "ImgFont_Support",
        SquadType.TSS => "ImageFont_TSS",
        _ => "",
    }, true);

    /// <summary>The tiers of a category share its icon.</summary>
    public static void SetEquipmentSlotSprite(Sprite? sprite, EquipmentCategory category) =>
        SetUISprite(sprite, $"Icon_Inven_{$"{category}".Split('_')[0]}");

    /// <summary>
    /// The three gem types share one icon. Another currency gives "" and leaves the sprite as it
    /// was; SetCurrencySprite below asks the currency table for the name instead.
    /// </summary>
    public static void SetShopCurrencyIconSprite(Sprite? sprite, CurrencyTypes type) => SetUISprite(sprite, type switch
    {
        CurrencyTypes.Gold => "Common_Icon_Gold",
        CurrencyTypes.GemPaid or CurrencyTypes.GemBonus or CurrencyTypes.Gem => "Common_Icon_Diamond",
        _ => "",
    });

    public static void SetCurrencySprite(Sprite? sprite, CurrencyTypes type) =>
        SetUISprite(sprite, DataManager.Need<CurrencyData>().GetCurrencySpriteName(type));

    public static void SetItemSprite(Sprite? sprite, long itemId) =>
        SetUISprite(sprite, DataManager.Need<ItemData>().GetData(itemId).SpriteName);

    /// <summary>
    /// A number without an enum member would be written as digits and ask for a sprite such as
    /// "Common_Icon_99". Null says that there is none.
    /// </summary>
    public static string? GetStageTopographyIconSpriteName(StageTopography topography) =>
        Enum.IsDefined(topography) ? $"Common_Icon_{topography}" : null;

    public static string? GetTerrainAdaptationStatSpriteName(TerrainAdaptationStat grade) =>
        Enum.IsDefined(grade) ? $"Ingame_Emo_Adaptresult{grade}" : null;

    /// <summary>
    /// Picks the grade for this terrain from the row and lets the overload above name it. No
    /// picture comes back in two ways, "" for another terrain and null for an undefined grade, so
    /// test for both.
    /// </summary>
    public static string? GetTerrainAdaptationStatSpriteName(StageTopography topography, CharacterStatExcel row) => topography switch
    {
        StageTopography.Street => GetTerrainAdaptationStatSpriteName(row.StreetBattleAdaptation),
        StageTopography.Outdoor => GetTerrainAdaptationStatSpriteName(row.OutdoorBattleAdaptation),
        StageTopography.Indoor => GetTerrainAdaptationStatSpriteName(row.IndoorBattleAdaptation),
        _ => "",
    };

    /// <summary>Only currencies and items can be a price with an icon.</summary>
    public static void SetParcelInfoCostSprite(Sprite? sprite, ParcelInfo? cost)
    {
        if (sprite == null)
            return;
        // Hidden first and shown again only once a name has been found, so that an early return
        // can't leave the icon of the last price in view.
        sprite.Enabled = false;
        string? name;
        // A null cost makes both comparisons false and ends in the last branch, which clears the
        // name. A currency or item without a row gives a null name: the sprite then stays hidden
        // but keeps its old name.
        if (cost?.Key.Type == ParcelType.Currency)
            name = DataManager.Need<CurrencyData>().TryGetValue(cost.Key.Id, out var currency) ? currency.SpriteName : null;
        else if (cost?.Key.Type == ParcelType.Item)
            name = DataManager.Need<ItemData>().TryGetData(cost.Key.Id, out var item) ? item.SpriteName : null;
        else
        {
            sprite.SpriteName = "";
            return;
        }
        if (name == null)
            return;
        sprite.SpriteName = name;
        sprite.Enabled = true;
    }

    // Textures.

    private static string Small(string? name, bool small) => small ? name + "_Small" : name ?? "";

    /// <summary>
    /// The error portrait gets the same ending as the wanted one: with `small`, "A/B" becomes
    /// "A/B_Small" and the fallback "Student_Portrait_Error_Small". Without it, both names stay as
    /// they are.
    /// </summary>
    public static void SetCharacterParcelTexture(Picture? texture, string? fileName, bool small) =>
        SetPortrait(texture, Small(fileName, small), Small(PortraitError, small));

    /// <summary>
    /// The inventory picture has a path of its own, taken as it is; `small` then only affects the
    /// error portrait. Otherwise the ending goes onto TextureDir as well.
    /// </summary>
    public static void SetTSSParcelTexture(Picture? texture, CharacterExcel row, bool inventory, bool small) =>
        SetUITexture(texture, inventory ? row.CollectionTexturePath : Small(row.TextureDir, small), Small(PortraitError, small));

    public static void SetCharacterCollectionTexture(Picture? texture, string? name) => SetPortrait(texture, name ?? "", PortraitError);

    /// <summary>
    /// Portraits are loaded with LoadAnew, not Load, so a change to SetUITexture doesn't reach
    /// them. TSS pictures don't come this way.
    /// </summary>
    private static void SetPortrait(Picture? texture, string name, string errorName)
    {
        if (texture != null)
            texture.LoadAnew(name, errorName);
    }

    public static void SetInformationParcelTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, CommonFolder + "21_EnemyInfo/EnemyInfo_Error");

    /// <summary>
    /// Only Japanese has its own files: Support gives "UIs/00_Images/ImageFont/ImgFont_Support_Jp"
    /// there, and the same without "_Jp" in other languages. The fallback is the Main picture
    /// without the ending, whatever the type and language.
    /// </summary>
    public static void SetSquadTypeTexture(Picture? texture, SquadType type) =>
        SetUITexture(texture, $"{ImageFolder}ImageFont/ImgFont_{type}{(GameSetting.Language == Language.Jp ? "_Jp" : "")}",
            ImageFolder + "ImageFont/ImgFont_Main");

    public static void SetRaidBossPortraitTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, TacticFolder + "06_Raid/Portrait_Raidboss_Error");

    public static void SetRaidBossBGTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, TacticFolder + "06_Raid/Raidboss_BG_Error");

    public static void SetCharacterDetailBackgroundTexture(Picture? texture, string? name) => SetRaidBossBGTexture(texture, name);

    /// <summary>The 0 belongs to the name, so tier 12 is "012".</summary>
    public static void SetRaidRankTierTexture(Picture? texture, int tier) =>
        SetUITexture(texture, tier < 1 ? ArenaRankError : $"{CommonFolder}30_RaidContent/Raid_RankIcon_0{tier}", ArenaRankError);

    public static void SetFormationTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, CommonFolder + "07_EchelonFormation/Formation_Icon_Error");

    public static void SetFormationLineTexture(Picture? texture, string? name) => SetFormationTexture(texture, name);

    public static void SetEchelonCharacterTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, CommonFolder + "06_EchelonPortrait/Parcel_TacticalSupport_Error");

    public static void SetSkillCardParcelTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, TacticFolder + "01_Character/Skill_Portrait_Error");

    public static void SetSkillIconParcelTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, TacticFolder + "02_SkillIcon/Skill_Error_ExSkill");

    public static void SetSkillTypeIconParcelTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, TacticFolder + "02_SkillIcon/Combat_Attacktype_Error");

    public static void SetEquipmentParcelTexture(Picture? texture, string? name) => SetUITexture(texture, name, EquipmentError);

    public static void SetItemParcelTexture(Picture? texture, string? name) => SetUITexture(texture, name, EquipmentError);

    public static void SetIdCardBgTexture(Picture? texture, string? name) => SetUITexture(texture, name, EquipmentError);

    public static void SetWeaponTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, CommonFolder + "04_Weapon/Weapon_Error");

    public static void SetFurnitureParcelTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, CommonFolder + "16_CafeItem/CafeItem_Icon_Error");

    public static void SetCurrencyParcelTexture(Picture? texture, string? name) => SetUITexture(texture, name, MaterialError);

    /// <summary>
    /// The fallback is a campaign picture, not one named as an error, so a missing file is easy to
    /// overlook.
    /// </summary>
    public static void SetChapterTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, CommonFolder + "13_CampaignImage/Campaign_Image_01");

    public static void SetArenaMapTexture(Picture? texture, string? name) =>
        SetUITexture(texture, name, CommonFolder + "18_PVPArena/Arena_Map_Obscured");

    public static void SetArenaRankTexture(Picture? texture, string? name) => SetUITexture(texture, name, ArenaRankError);

    /// <summary>
    /// The switch binds tighter than the +, so the folder goes before all three results. Id 3 gives
    /// "LocationExp_Icon_03" but "FavorExp_Icon_3", as only the first is padded to two digits.
    /// Other types ignore the id.
    /// </summary>
    public static void SetExpParcelTexture(Picture? texture, ParcelType type, long id) =>
        SetUITexture(texture, CommonFolder + "03_NonEquipment/" + type switch
        {
            ParcelType.LocationExp => $"LocationExp_Icon_{id:D2}",
            ParcelType.FavorExp => $"FavorExp_Icon_{id}",
            _ => "Currency_Icon_Exp",
        }, MaterialError);

    /// <summary>
    /// The error picture's name gets no "_Small", even when the small picture is asked for.
    /// </summary>
    public static void SetMemoryLobbyParcelTexture(Picture? texture, string? path, bool small) =>
        SetUITexture(texture, Small(path, small), CommonFolder + "08_Lobbyillust/LobbyIllust_Icon_Error");

    public static void SetShopIconTexture(Picture? texture, string? path)
    {
        // Without a path the picture is left alone, where SetUITexture would have passed on "" and
        // the error picture.
        if (!string.IsNullOrEmpty(path))
            SetUITexture(texture, path, GoodsError);
    }

    /// <summary>
    /// Goods that aren't in the table ask for the error picture itself, as the wanted name as well
    /// as the fallback.
    /// </summary>
    public static void SetGoodsIconTexture(Picture? texture, long goodsId) =>
        SetUITexture(texture, DataManager.Need<ShopData>().TryGetValue(goodsId, out var goods) ? goods.IconPath : GoodsError, GoodsError);

    /// <summary>
    /// The file names are in capitals, so a school named Abc is looked up as "School_Icon_ABC". The
    /// invariant form keeps the user's culture out of it: in Turkish, i would become a dotted
    /// capital.
    /// </summary>
    public static void LoadSchoolIcon(School school, Picture? texture) =>
        SetUITexture(texture, $"{CommonFolder}11_SchoolIcon/School_Icon_{$"{school}".ToUpperInvariant()}", "");

    /// <summary>Shows any reward, small. `parcelResult` is what is seen: of a recruitment group, its first element.</summary>
    public static void SetParcelTexture(Picture? texture, Sprite? rarity, ParcelInfo parcelInfo, out ParcelInfo parcelResult)
    {
        // Set before the switch, so that the out value holds in all branches; only a recruitment
        // group replaces it.
        parcelResult = parcelInfo;
        var id = parcelInfo.Key.Id;
        // Only equipment, items and furniture, direct or out of a group, set the rarity
        // background. For the rest the rarity sprite stays as it was, so a caller that reuses a
        // card has to reset it. A case with a `when` that fails goes to the default.
        switch (parcelInfo.Key.Type)
        {
            case ParcelType.Character:
                SetCharacterParcelTexture(texture, DataManager.Need<CharacterData>().GetCharacterData(id).TextureDir, true);
                break;
            case ParcelType.Currency:
                SetCurrencyParcelTexture(texture, DataManager.Need<CurrencyData>().TryGetValue(id, out var currency) ? currency.Icon : "");
                break;
            case ParcelType.Equipment:
                var equipment = DataManager.Need<EquipmentItemData>().GetEquipmentData(id);
                SetEquipmentParcelTexture(texture, equipment.Icon);
                SetCardRarityBgSprite(rarity, equipment.Rarity);
                break;
            case ParcelType.Item:
                var item = DataManager.Need<ItemData>().GetData(id);
                SetItemParcelTexture(texture, item.Icon);
                SetCardRarityBgSprite(rarity, item.Rarity);
                break;
            // The pattern needs at least one element, so an empty group goes to the default. The
            // call is recursive: if the first element is a group too, its own first element is
            // taken, and parcelResult ends as the innermost one. The amount is the element's
            // AmountMax.
            case ParcelType.GachaGroup when DataManager.Need<ShopData>().GetGachaElementsByGroup(id) is [var first, ..]:
                SetParcelTexture(texture, rarity, new ParcelInfo(first.ParcelKey, first.AmountMax), out parcelResult);
                break;
            case ParcelType.MemoryLobby:
                SetMemoryLobbyParcelTexture(texture, DataManager.Need<MemoryLobbyData>().Get(id).RewardTextureName, true);
                break;
            case ParcelType.AccountExp or ParcelType.CharacterExp or ParcelType.LocationExp or ParcelType.FavorExp:
                SetExpParcelTexture(texture, parcelInfo.Key.Type, id);
                break;
            case ParcelType.TSS:
                // The two flags ask for the picture from TextureDir, not the inventory's, and for
                // its small form.
                SetTSSParcelTexture(texture, DataManager.Need<CharacterData>().GetCharacterData(id), false, true);
                break;
            case ParcelType.Furniture when DataManager.Need<CafeData>().TryGetFurniture(id, out var furniture):
                SetFurnitureParcelTexture(texture, furniture.Icon);
                SetCardRarityBgSprite(rarity, furniture.Rarity);
                break;
            case ParcelType.IdCardBackground when DataManager.Need<FriendData>().TryGetBgExcel(id, out var background):
                SetIdCardBgTexture(texture, background.Icon);
                break;
            default:
                // Types not named above come here, and rows that weren't found; the empty name
                // goes along with the equipment error picture.
                SetItemParcelTexture(texture, "");
                break;
        }
    }

    // Shops.

    public static string? GetProductDisplayTagTexturePath(ProductDisplayTag tag) =>
        tag == ProductDisplayTag.None ? null : $"{CommonFolder}26_ShopContent/ImgFont_Shop_{tag}";

    /// <summary>Tickets and coins are drawn leaning.</summary>
    public static bool IsSkewingParcelIconUsed(CurrencyTypes type) =>
        type is not (>= CurrencyTypes.Gold and <= CurrencyTypes.ActionPoint or CurrencyTypes.MasterCoin);

    /// <summary>Marks goods with furniture that visitors use.</summary>
    public static void SetGoodsInteractionFurniture(SceneObject? marker, GoodsExcel goods)
    {
        if (marker == null)
            return;
        // Any stops at the first parcel that is furniture, has a row and lists a character state;
        // the four lengths are summed, so one entry in one list is enough. Goods without parcels
        // give false. The marker is set either way, so a reused one also goes off again.
        marker.SetActive(Enumerable.Range(0, goods.ParcelTypeLength)
            .Any(i => goods.ParcelType(i) == ParcelType.Furniture
                && DataManager.Need<CafeData>().TryGetFurniture(goods.ParcelId(i), out var row)
            && row.CafeCharacterStateAddLength + row.CafeCharacterStateReqLength + row.CafeCharacterStateMakeLength
            + row.CafeCharacterStateOnlyLength > 0));
    }
}
