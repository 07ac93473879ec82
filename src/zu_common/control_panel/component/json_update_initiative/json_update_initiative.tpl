<div style="width: 100%">
    <zu_common-control_panel-component-json_display-json_display>{{it2.shown}}</zu_common-control_panel-component-json_display-json_display>
</div>
