<div style="width: {{it.width}}px; height: {{it.height}}px;" w-class="frame">
    {{if it.type}}<widget w-tag="{{'app_c-mix_gui-' + it.type + '-' + it.type}}">{{it}}</widget>{{end}}
</div>
