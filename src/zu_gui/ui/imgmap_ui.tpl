<widget w-tag="{{it1.widget}}" style="{{if it1.style}}width: {{it1.style.showW}}px; height: {{it1.style.showH}}px{{end}}">{{it1.nextProps}}</widget>
