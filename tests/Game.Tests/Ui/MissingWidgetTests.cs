using System.Collections;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Zorv.Game.Tests;

/// <summary>
/// A widget that never shows is missing: code that waits for a widget which no template has. All templates are read together, since one screen's
/// copy of a part may rightly lack what another one shows.
/// </summary>
[Collection(Engine.Testing.World.Collection)]
public sealed class MissingWidgetTests(SampleWorld sample) : SampleScreenTest(sample)
{
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private sealed record Field(string Name, System.Reflection.FieldInfo Info, bool IsOptional);

    private readonly List<(string Template, Component Owner, Field Field)> empty = [];
    private readonly HashSet<string> filled = [], used = [];
    private readonly HashSet<SceneObject> bound = [];
    private readonly List<string> faults = [];

    [Fact]
    public void Every_widget_that_code_waits_for_stands_in_a_template()
    {
        foreach (var folder in new[] { "ui", "assets" })
            foreach (var file in Directory.EnumerateFiles(Path.Combine(Content, folder), "*.ui", SearchOption.AllDirectories)
                .Order(StringComparer.Ordinal))
                Read(Path.ChangeExtension(Path.GetRelativePath(folder == "ui" ? Content : Path.Combine(Content, folder), file), null));
        Misnamed();
        Missing();
        Unused();
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    /// <summary>Parts whose settings have no usual value are only read within the screens that use them.</summary>
    private void Read(string address)
    {
        var isPart = address.Contains("/parts/", StringComparison.Ordinal);
        if (AssetLoader.LoadNow(address).As<Template>() is not Template template)
        {
            if (!isPart)
                faults.Add($"{address} can't be built.");
            return;
        }
        if (!isPart)
            faults.AddRange(template.Faults);
        foreach (var component in template.Root.GetComponentsInChildren<Component>(includeInactive: true))
        {
            for (var type = component.GetType(); type != null; type = type.BaseType)
                used.Add(type.Name);
            foreach (var field in FieldsOf(component.GetType()))
            {
                var value = field.Info.GetValue(component);
                if (value is null or ICollection { Count: 0 })
                {
                    if (field.IsOptional)
                        empty.Add((address, component, field));
                    continue;
                }
                filled.Add(field.Name);
                foreach (var part in value is IEnumerable many and not Component ? many.Cast<object?>() : [value])
                    if ((part as SceneObject ?? (part as Component)?.SceneObject) is SceneObject node)
                        bound.Add(node);
            }
        }
    }

    /// <summary>The template holds the name, but not where its field looks, or with another class.</summary>
    private void Misnamed()
    {
        foreach (var (template, owner, field) in empty)
        {
            var name = field.Info.Name;
            foreach (var node in owner.Transform.Root.GetComponentsInChildren<Transform>(includeInactive: true))
                if ((node.Name == name || node.Name.StartsWith(name + "[", StringComparison.Ordinal)) && !bound.Contains(node.SceneObject))
                    faults.Add($"{template}: {field.Name} of '{owner.Name}' stays empty although there is a '{node.Name}'.");
        }
    }

    private void Missing()
    {
        foreach (var field in empty.Select(static found => found.Field.Name).Distinct().Order(StringComparer.Ordinal))
            if (!filled.Contains(field) && !OtherWays.Contains(field))
                faults.Add($"{field} has no widget in any template.");
        faults.AddRange(OtherWays.Where(filled.Contains).Select(static field => $"{field} has its widget now: take it off the list."));
    }

    private void Unused()
    {
        var code = string.Join('\n', new[] { "Game", "ContentBuilder" }
            .SelectMany(static project => Directory.EnumerateFiles(Path.Combine(Content, "..", "src", project), "*.cs",
                SearchOption.AllDirectories))
            .Select(File.ReadAllText));
        foreach (var type in typeof(UIBase).Assembly.GetTypes().OrderBy(static type => type.Name, StringComparer.Ordinal))
            if (type.IsSubclassOf(typeof(Component)) && type is { IsAbstract: false, ContainsGenericParameters: false }
                && type.Namespace is "Zorv.Ui" or "Zorv.Screens" && !used.Contains(type.Name) && !Toolbox.Contains(type.Name)
                && !Made(type.Name).IsMatch(code))
                faults.Add($"{type.Name} stands in no template, and no code makes it.");
        faults.AddRange(Toolbox.Where(used.Contains).Select(static type => $"{type} is used now: take it off the list."));
    }

    /// <summary>Code makes it: beside another component, as a singleton at its first use, or in a template that is built.</summary>
    private static Regex Made(string type) => new($@"(AddComponent|\bAdd)<{type}>|\b{type}\.Instance\b|\+ {type}\b|:{type}\b");

    private static IEnumerable<Field> FieldsOf(Type type)
    {
        for (var at = type; at != null && at != typeof(Component); at = at.BaseType)
            foreach (var field in at.GetFields(Own))
                if (field.GetCustomAttribute<BindAttribute>() is BindAttribute bind)
                    yield return new Field($"{at.Name.Split('`')[0]}.{field.Name}", field, bind.Optional);
    }

    /// <summary>
    /// Components for templates, which ours don't need: pieces of lists, drivers of one property, steps of a tutorial, and the places of
    /// seasons that don't run. `ToolboxTests` and others hold that their families work.
    /// </summary>
    private static readonly HashSet<string> Toolbox = [.. NamesOf("""
        AlphaChanger CanvasUIManager DownloadObb EquipmentFilterTabController GlitchRGB InclinedBoxCollider
        InclinedScrollViewElement InclinedWrapContent MoveUIByFov ScreenCanvas SetScaleIgnoreFov SliderModifier TSSPosition
        TSSTranscendenceDirectingCotroller UIAssistSlot UICharacterCard_1DUnit UICharacterCard_2DUnit
        UICharacterFilterAllTabController UICharacterList_1D UICharacterList_2D UICraftImmediateCompletePopup
        UIEquipmentCard_1DUnit UIEquipmentCard_2DUnit UIEquipmentChangeList_2D UIEquipmentEnchantWrap5Set
        UIEquipmentGrowth_Enchant UIEquipmentList_1D UIEquipmentList_2D UIFurnitureCard_2DUnit UIGrayScale UIInclinedSprite
        UILobbyCharacterSelectCard_2DUnit UIManualScaleByAspect UINonEquipmentCard_1DUnit UINonEquipmentCard_2DUnit
        UINonEquipmentList_1D UINonEquipmentList_2D UIParallaxScrolling UIPatchDownloadAlertPopup UIPatchDownloadAskPopup
        UIPopup_CraftTicketUse UIPopup_Option_Desc UIRecipeItemCard UITSSCard UITSSCard_1DUnit UITSSCard_2DUnit
        UITSSInventory UITSSList_1D UITSSList_2D UITagElement UITagGrid UITextureMask UITextureTweenUV UITitleAlertPopup
        UITutorialDeley UITutorialToggle WidgetAlpha
        WidgetSizeModifier WidgetToFullscreen WidgetsPositionSetter ZorvDebugButton ZorvTweenPosition ZorvTweenRotation
        """)];

    /// <summary>
    /// A general panel can show a thing in more than one way, and ours show it in another; or every rule hides the widget. What is new
    /// doesn't come here: the template gets the widget, or the field goes.
    /// </summary>
    private static readonly HashSet<string> OtherWays = [.. NamesOf("""
        EmojiContent: countLabel
        InformationPage: imageTexture scrollView
        StageClearIconPlayer: stars
        UIBattle: RaidCodeLabel
        UIBattleRaidSet: RaidCodeParent
        UICharacterBasicInfo: characterInfo
        UICharacterCard: MulliganEffectObject
        UICharacterEquipmentSlots: TooltipButtons
        UICharacterInfo: EchelonTexture FavorBuff FavorExp GradeLabel MainMosLabel SquadTypeTexture SupportMosLabel
            SupportPowerLabel equipSlots
        UICharacterWeaponInfo: lockCover
        UIEquipmentCard: GearBGs
        UIEquipmentFilter: filterTab
        UIEquipmentTranscendenceInfo: EstimatedStar OriginalStar
        UIGearCard: gearBGs
        UINonEquipmentCard: ExpireDateObject
        UINonEquipmentInfo: TierText
        UIShopListElement: CooltimeTypeBg
        UIShop_Popup_Input_Count: noneClickArea
        UISkillInfo: selectWidget
        UIStatDetailSlot: StatCorrectionValue
        UITSSInfo: TSSCard
        UITop: optionButton
        """)];

    /// <summary>`Class: field field` stands for fields, a name alone for a class.</summary>
    private static IEnumerable<string> NamesOf(string text)
    {
        var owner = "";
        foreach (var line in text.Split('\n'))
        {
            if (!line.StartsWith(' '))
                owner = "";
            foreach (var word in line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                if (word.EndsWith(':'))
                    owner = word[..^1] + ".";
                else
                    yield return owner + word;
        }
    }
}
