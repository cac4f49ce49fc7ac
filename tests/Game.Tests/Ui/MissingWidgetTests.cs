/*
 * Compares the fields marked with BindAttribute, and the component classes themselves, with what
 * the templates really hold. Read goes through each template and notes which fields are filled,
 * which stay empty, which nodes are bound and which classes occur. Misnamed, Missing and Unused
 * then judge these notes, so they give right answers only after the last template is read. Toolbox
 * and OtherWays list the accepted exceptions, and an entry that is no longer needed is itself a
 * fault.
 */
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
    /// <summary>
    /// DeclaredOnly, because FieldsOf climbs the base classes itself. Reflection doesn't hand out a
    /// base class's private fields through a derived type, and without this flag the others would
    /// come twice.
    /// </summary>
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private sealed record Field(string Name, System.Reflection.FieldInfo Info, bool IsOptional);

    /// <summary>
    /// Only fields that aren't optional come here, once for each component that lacks them.
    /// </summary>
    private readonly List<(string Template, Component Owner, Field Field)> empty = [];
    /// <summary>
    /// Names without a namespace: filled holds "Class.field" with the declaring class, used holds
    /// plain class names. The two lists of exceptions are written in the same form.
    /// </summary>
    private readonly HashSet<string> filled = [], used = [];
    /// <summary>
    /// Nodes that some field already holds. Misnamed leaves them out, as another component may
    /// rightly own a node of that name.
    /// </summary>
    private readonly HashSet<SceneObject> bound = [];
    /// <summary>
    /// Collected instead of thrown, so that one run shows them all.
    /// </summary>
    private readonly List<string> faults = [];

    [Fact]
    public void Every_widget_that_code_waits_for_stands_in_a_template()
    {
        // The address under which the loader knows a template has no extension. It keeps the
        // folder's name under "ui" but not under "assets": ui/UITop.ui becomes "ui/UITop", while
        // assets/a/b.ui becomes "a/b".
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
            // Base classes count as used too, so a class that templates hold only through its
            // subclasses isn't reported by Unused.
            for (var type = component.GetType(); type != null; type = type.BaseType)
                used.Add(type.Name);
            foreach (var field in FieldsOf(component.GetType()))
            {
                var value = field.Info.GetValue(component);
                // An array without elements is as empty as a missing widget. One that has elements
                // counts as filled, whatever they are.
                if (value is null or ICollection { Count: 0 })
                {
                    if (field.IsOptional)
                        empty.Add((address, component, field));
                    continue;
                }
                // One filled field in any template is enough for Missing, and an optional field
                // counts here as well.
                filled.Add(field.Name);
                // A component that can itself be enumerated is one widget and not a list of them.
                // Elements that are neither nodes nor components fall out in the next line.
                foreach (var part in value is IEnumerable many and not Component ? many.Cast<object?>() : [value])
                    if ((part as SceneObject ?? (part as Component)?.SceneObject) is SceneObject node)
                        bound.Add(node);
            }
        }
    }

    /// <summary>The template holds the name, but not where its field looks, or with another class.</summary>
    private void Misnamed()
    {
        // A field is judged here within its own template, even if another template fills it or
        // OtherWays lists it.
        foreach (var (template, owner, field) in empty)
        {
            var name = field.Info.Name;
            // The whole template is searched, not just what lies below the owner, since the node
            // may stand in the wrong branch. A field with several widgets has nodes such as
            // "filterTab[Material]", hence the second form of the name.
            foreach (var node in owner.Transform.Root.GetComponentsInChildren<Transform>(includeInactive: true))
                if ((node.Name == name || node.Name.StartsWith(name + "[", StringComparison.Ordinal)) && !bound.Contains(node.SceneObject))
                    faults.Add($"{template}: {field.Name} of '{owner.Name}' stays empty although there is a '{node.Name}'.");
        }
    }

    private void Missing()
    {
        // Many components can lack the same field, but it is reported once, in an order that stays
        // the same between runs.
        foreach (var field in empty.Select(static found => found.Field.Name).Distinct().Order(StringComparer.Ordinal))
            if (!filled.Contains(field) && !OtherWays.Contains(field))
                faults.Add($"{field} has no widget in any template.");
        // Keeps the list honest: an exception whose field is filled somewhere would hide a later
        // loss of that widget.
        faults.AddRange(OtherWays.Where(filled.Contains).Select(static field => $"{field} has its widget now: take it off the list."));
    }

    private void Unused()
    {
        // The sources are searched as plain text, since a component that code adds leaves no trace
        // in a template. ContentBuilder is read too, because it can write a class into a template
        // that it builds.
        var code = string.Join('\n', new[] { "Game", "ContentBuilder" }
            .SelectMany(static project => Directory.EnumerateFiles(Path.Combine(Content, "..", "src", project), "*.cs",
                SearchOption.AllDirectories))
            .Select(File.ReadAllText));
        // Abstract and open generic classes can't stand in a template themselves, so only those
        // that can be created are asked about.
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
        // The name carries the class that declares the field, so all subclasses share one entry.
        // The cut at the backtick takes off the count of type parameters: "List`1" becomes "List".
        for (var at = type; at != null && at != typeof(Component); at = at.BaseType)
            foreach (var field in at.GetFields(Own))
                if (field.GetCustomAttribute<BindAttribute>() is BindAttribute bind)
                    yield return new Field($"{at.Name.Split('`')[0]}.{field.Name}", field, bind.Optional);
    }

    /// <summary>
    /// Components for templates, which ours don't need. Each group says what players have instead. `ToolboxTests` and others hold that
    /// their families work.
    /// </summary>
    private static readonly HashSet<string> Toolbox = [.. NamesOf("""
        # Cards of students, pieces, things, furniture and vehicles lie in lists that the screens fill by themselves.
        UICharacterCard_1DUnit UICharacterCard_2DUnit UICharacterList_1D UICharacterList_2D UIEquipmentCard_1DUnit
        UIEquipmentCard_2DUnit UIEquipmentChangeList_2D UIEquipmentEnchantWrap5Set UIEquipmentList_1D UIEquipmentList_2D
        UIFurnitureCard_2DUnit UILobbyCharacterSelectCard_2DUnit UINonEquipmentCard_1DUnit UINonEquipmentCard_2DUnit
        UINonEquipmentList_1D UINonEquipmentList_2D UITSSCard UITSSCard_1DUnit UITSSCard_2DUnit UITSSList_1D UITSSList_2D
        # Vehicles are looked at and grown in their collection; the formation has no place for one.
        TSSPosition TSSTranscendenceDirectingCotroller UITSSInventory
        # The general message asks and warns, before the title as during a download or a craft.
        DownloadObb UICraftImmediateCompletePopup UIPatchDownloadAlertPopup UIPatchDownloadAskPopup UIPopup_CraftTicketUse
        UITitleAlertPopup
        # Filters, options, borrowed students, tags and the needs of a craft have rows of their own kind.
        EquipmentFilterTabController UIAssistSlot UICharacterFilterAllTabController UIPopup_Option_Desc UIRecipeItemCard
        UITagElement UITagGrid
        # An empty screen: pieces grow in another one.
        UIEquipmentGrowth_Enchant
        # The guides speak, point and ring; none has to wait, or to turn a switch for the player.
        UITutorialDeley UITutorialToggle
        # Lists and cards stand upright.
        InclinedBoxCollider InclinedScrollViewElement InclinedWrapContent UIInclinedSprite UIParallaxScrolling
        # Templates fit every screen by their edges, and no camera that zooms carries widgets.
        CanvasUIManager MoveUIByFov ScreenCanvas SetScaleIgnoreFov UIManualScaleByAspect WidgetToFullscreen
        # Clips and tweens move the properties themselves.
        AlphaChanger SliderModifier UITextureTweenUV WidgetAlpha WidgetSizeModifier WidgetsPositionSetter ZorvTweenPosition
        ZorvTweenRotation
        # Pictures are drawn in their final shape and colours.
        GlitchRGB UIGrayScale UITextureMask
        # For developers only.
        ZorvDebugButton
        """)];

    /// <summary>
    /// A general panel can show a thing in more than one way, and ours show it in another, which each group names. What is new doesn't
    /// come here: the template gets the widget, or the field goes.
    /// </summary>
    private static readonly HashSet<string> OtherWays = [.. NamesOf("""
        # Hidden by every rule, or written and switched by none.
        EmojiContent: countLabel
        UIBattle: RaidCodeLabel
        UIBattleRaidSet: RaidCodeParent
        UICharacterCard: MulliganEffectObject
        UICharacterWeaponInfo: lockCover
        UINonEquipmentCard: ExpireDateObject
        UIShopListElement: CooltimeTypeBg
        UISkillInfo: selectWidget
        # Her page shows grade, bond, strength and equipment in panels of their own.
        UICharacterBasicInfo: characterInfo
        UICharacterInfo: EchelonTexture FavorBuff FavorExp GradeLabel MainMosLabel SquadTypeTexture SupportMosLabel
            SupportPowerLabel equipSlots
        # Each card has a button of its own for what it explains.
        UICharacterEquipmentSlots: TooltipButtons
        # The card's one ground takes the colour of its rarity.
        UIEquipmentCard: GearBGs
        UIGearCard: gearBGs
        # A stage's stars stand beside its mark, a piece's on its card.
        StageClearIconPlayer: stars
        UIEquipmentTranscendenceInfo: EstimatedStar OriginalStar
        # Pages of explanations are written, and short enough to be seen whole.
        InformationPage: imageTexture scrollView
        # The window behind takes no touches as long as a question is open.
        UIShop_Popup_Input_Count: noneClickArea
        # The menu leads to the options.
        UITop: optionButton
        # The sign stands in the value, the tier on the card, and the filters' tabs in their own window.
        UIEquipmentFilter: filterTab
        UINonEquipmentInfo: TierText
        UIStatDetailSlot: StatCorrectionValue
        UITSSInfo: TSSCard
        """)];

    /// <summary>`Class: field field` stands for fields, a name alone for a class, and a line after # for the reason.</summary>
    private static IEnumerable<string> NamesOf(string text)
    {
        // Stays empty for a list of classes, whose names then come out bare.
        var owner = "";
        foreach (var line in text.Split('\n'))
        {
            if (line.StartsWith('#'))
                continue;
            // An indented line goes on with the owner of the line before. So "SupportPowerLabel"
            // below "UICharacterInfo:" still becomes "UICharacterInfo.SupportPowerLabel", while a
            // line that starts at the margin begins anew.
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
